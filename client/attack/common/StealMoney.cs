namespace Tidewarden.Client;

/// <summary>The amount that falls onto an island after a shot or a dig, and grows by what pet and bet add.</summary>
public sealed class StealMoney : Component
{
    public enum Scene { Steal, Attack }

    private const float FallHeight = 2, FallSeconds = 0.8f, CountSeconds = 2;
    private const float ShadowAtStart = 1.6f, ShadowAlpha = 0.55f, BounceSoundDelay = 0.2f;

    [Bound] private Vector3 _posSteal;
    [Bound] private float _scaleSteal = 1;
    [Bound] private Vector3 _posAttack;
    [Bound] private float _scaleAttack = 1;
    [Bound] private Node _effect = null!;

    /// <summary>The canvas in the world that carries the amount.</summary>
    [Bound] private Node _number = null!;
    [Bound] private Text _textMesh = null!;
    [Bound] private SpriteRenderer _shadow = null!;

    private long _money, _shown;
    private float _shadowPerLength;
    private Vector3 _landingPosition;
    private Color _landingColor;

    /// <summary>What it shows at this moment.</summary>
    public long MoneyText
    {
        get => _shown;
        private set
        {
            _shown = value;
            _textMesh.Value = Utils.FormatNum(value);
            _shadow.Node.LocalScale = _shadow.Node.LocalScale with { X = _shadowPerLength * _textMesh.Value.Length };
        }
    }

    /// <summary>Null, and the round goes on without, when the template did not load.</summary>
    public static StealMoney? Make(Node island, Scene scene)
    {
        StealMoney? pile = Global.Assets.DropMoneyPrefab?.Instantiate<StealMoney>();
        pile?.InitPos(island, scene);
        return pile;
    }

    public void InitPos(Node parent, Scene scene)
    {
        Node.SetParent(parent);
        Node.LocalPosition = scene == Scene.Attack ? _posAttack : _posSteal;
        Node.LocalScale = new Vector3(scene == Scene.Attack ? _scaleAttack : _scaleSteal);
    }

    public void SetMoney(long amount)
    {
        Tween.StopAll(this);
        MoneyText = _money = amount;
    }

    public void Play(long amount)
    {
        SetMoney(amount);
        _effect.SetActive(false);
        Node.Restart();
        _number.LocalPosition = _landingPosition + Vector3.UnitY * FallHeight;
        _number.MoveLocalTo(_landingPosition, FallSeconds).Eased(Ease.OutBounce);
        _textMesh.Color = _landingColor.WithAlpha(0);
        _textMesh.ColorTo(_landingColor, FallSeconds).Eased(Ease.OutQuart);

        Vector3 shadowAtRest = _shadow.Node.LocalScale;
        _shadow.Node.LocalScale *= ShadowAtStart;
        _shadow.Node.ScaleTo(shadowAtRest, FallSeconds).Eased(Ease.OutBounce);
        SetShadowAlpha(0);
        Tween.To(0, ShadowAlpha, FallSeconds, SetShadowAlpha).Eased(Ease.Linear).For(_shadow);
        AudioPlayer.Instance.Play(new AudioParms("StealCashBounce.mp3").Delay(BounceSoundDelay));
    }

    public void PlayExtra(long extra)
    {
        Tween.StopAll(this);
        _money += extra;
        _effect.Restart();
        Tween.Count(_shown, _money, CountSeconds, amount => MoneyText = amount).For(this);
    }

    /// <summary>The bet's badge drops onto the amount, which then counts up. Without the badge it does so at once.</summary>
    public void PlayBet(long extra)
    {
        void Land() => this.Alive()?.PlayExtra(extra);

        if (UIManager.Instance.IsWinOpened(WinID.UIBetGainAnim))
            EventCenter.Invoke(EventNames.BetGainDrop, new UIBetDropParam(_number.Position, Land));
        else Land();
    }

    protected override void Awake()
    {
        _landingPosition = _number.LocalPosition;
        _landingColor = _textMesh.Color;
        _shadowPerLength = _shadow.Node.LocalScale.X;
        _effect.SetActive(false);
        Node.SetActive(false);
    }

    private void SetShadowAlpha(float alpha) => _shadow.Color = _shadow.Color.WithAlpha(alpha);
}
