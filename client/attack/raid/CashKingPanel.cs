namespace Tidewarden.Client;

/// <summary>Over the three islands: whom the player is looking for, and what he has buried.</summary>
public sealed class CashKingPanel : Component
{
    private const int NameWidth = 4;
    private const float FadeSeconds = 0.5f, BorderDelay = 2, BorderSeconds = 1;

    [Bound] public CanvasGroup canvasGroup = null!;
    [Bound] public Image headGo = null!;
    [Bound] public Text money = null!;
    [Bound] public Popup popup = null!;

    [Bound] private PlayerInfoUI _playerInfoUI = null!;

    /// <summary>The glow around the head.</summary>
    [Bound] private Graphic _border = null!;

    public float borderAlpha { get => _border.Alpha; set => _border.Alpha = value; }

    public void OnSteal()
    {
        Node.SetActive(true);
        StealCashKingInfo? king = Global.wheelData.cashKing;
        _playerInfoUI.Init(king?.PlayerData ?? new PlayerBaseData(), NameWidth);
        money.Value = Utils.FormatNum(king?.Money ?? 0);
    }

    public void CopyHead()
    {
        headGo.Sprite = Wheel.Instance?.wheelEffect.GetCashKingHead() ?? headGo.Sprite;
        headGo.Node.SetActive(true);
        Show();
        borderAlpha = 0;
        _border.FadeTo(1, BorderSeconds).Delayed(BorderDelay);
    }

    public void Show()
    {
        borderAlpha = 1;
        Node.SetActive(true);
        popup.Node.SetAsFirstSibling();
        GameStateUtils.DisableInputUntil(popup.Show());
    }

    public void OnStealSelectShow() => Fade(1);

    public void OnSelect() => CoroutineProxy.Start(Hide());

    protected override void Awake()
    {
        canvasGroup.Alpha = 0;
        Node.SetActive(false);
    }

    private Tween Fade(float alpha)
    {
        Tween.StopAll(canvasGroup);
        return canvasGroup.FadeTo(alpha, FadeSeconds);
    }

    private IEnumerator Hide()
    {
        yield return Fade(0);
        yield return popup.Hide();
        Node.Alive()?.SetActive(false);
    }
}
