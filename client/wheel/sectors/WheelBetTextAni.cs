namespace Tidewarden.Client;

/// <summary>Applies a new bet: on every sector the old amount rolls out and the new one in.</summary>
public sealed class WheelBetTextAni : WheelDynamicTexts
{
    private const float RollSeconds = 0.35f;

    /// <summary>The texts that wait below the shown ones.</summary>
    [Bound] public WheelLocalizationText[] textsForBet = [];

    private readonly Listeners _listeners = new();
    private List<WheelBetItemAni> _aniItems = [];
    private int _multiplePrevious;
    private Tween? _tween;

    internal bool IsRolling => _tween is { IsDone: false };

    public void Play()
    {
        _tween?.Stop();
        foreach (WheelBetItemAni label in _aniItems) label.Prepare();
        _tween = Tween.To(0, 1, RollSeconds, percent =>
        {
            foreach (WheelBetItemAni label in _aniItems) label.SetPosition(percent);
        }).For(this);
        GameStateUtils.DisableInputUntil(_tween);
    }

    protected override void Awake()
    {
        _aniItems = Node.AllBelow<WheelBetItemAni>();
        _listeners.On<int>(EventNames.WheelMultipleChange, OnMultipleChange);
        InsertAndSortIconToTransform(Node);
    }

    protected override void OnDestroy() => _listeners.Clear();

    private void OnMultipleChange(int multiple)
    {
        if (multiple == _multiplePrevious) return;
        _multiplePrevious = multiple;
        BetData.SetMultiple(multiple);
        InitAniText(BetData.GetDatasFromMultiple(multiple), textsForBet);
        Play();
    }
}
