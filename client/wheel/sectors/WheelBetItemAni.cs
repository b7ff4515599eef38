namespace Tidewarden.Client;

/// <summary>One of a sector's two amounts: the one that is shown, or the one that waits below it for the next bet.</summary>
public sealed class WheelBetItemAni : Component
{
    private const float FIX_POSITION = 53;
    private const float GainFadeSeconds = 0.8f;

    /// <summary>The heights of the control points of the roll's Bezier curve, which overshoots and settles.</summary>
    private const float Mark1 = 0.15f, Mark2 = 0.54f, Mark3 = 1.46f;

    /// <summary>The sector, from 1; negative for the text that waits.</summary>
    [Bound] public int index;

    [Bound] public Mask? mask;

    private readonly Listeners _listeners = new();
    private Vector2 _textsStartPosition;
    private Color _originalColor;
    private WheelLocalizationText _textHelper = null!;
    private Text _text = null!;
    private Tween? _gain;

    private int Sector => Math.Abs(index) - 1;

    public void Prepare()
    {
        _gain?.Complete();
        _text.Enabled = true;
        mask?.Enabled = true;
    }

    public void SetPosition(float percent)
    {
        if (percent < 1)
        {
            Rect.AnchoredPosition = _textsStartPosition + new Vector2(0, FIX_POSITION * RollHeight(percent));
            return;
        }

        Rect.AnchoredPosition = _textsStartPosition;
        mask?.Enabled = false;
        if (index < 1) _text.Enabled = false;
        else ShowCurrentBet();
    }

    protected override void Awake()
    {
        _text = Node.Require<Text>();
        _textHelper = Node.Require<WheelLocalizationText>();
        _originalColor = _text.Color;
        _textsStartPosition = Rect.AnchoredPosition;
        _text.Enabled = index > 0;
        mask?.Enabled = false;
        _listeners.On<Wheel.ResultInfo>(EventNames.WheelPlayBetRewardEffect, OnCoinsWon);
    }

    protected override void OnDestroy() => _listeners.Clear();

    private static float RollHeight(float t) => Bezier.GetPoint(Vector3.Zero, new(Mark1), new(Mark2), new(Mark3), Vector3.One, t).Y;

    private void ShowCurrentBet()
    {
        if (BetData.GetDatasFromMultiple(BetData.Multiple).ElementAtOrDefault(Sector) is { } data)
            _textHelper.SetContent(data);
    }

    private void OnCoinsWon(Wheel.ResultInfo result)
    {
        if (Math.Abs(index) != result.RewardIndex || Wheel.Data.items.ElementAtOrDefault(Sector) is not { } item) return;
        var gain = new BetItemData(item.id, result.RewardType, item.value * BetData.Multiple, 1);
        if (index < 0)
        {
            EventCenter.Invoke(EventNames.WheelGainMoneyAnim, gain);
            return;
        }

        _gain?.Stop();
        _textHelper.SetContent(gain);
        _text.Color = _originalColor.WithAlpha(0.9f);
        _gain = Tween.Sequence()
            .Interval(0.1f)
            .Append(_text.ColorTo(_originalColor, GainFadeSeconds).Eased(Ease.InExpo))
            .Call(ShowCurrentBet)
            .Append(Tween.To(0, _originalColor.A, GainFadeSeconds, alpha => _text.Alpha = alpha).Eased(Ease.OutExpo))
            .For(this);
    }
}
