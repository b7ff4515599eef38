namespace Tidewarden.Client;

/// <summary>The amount of a coin win, large, over the wheel.</summary>
public sealed class WheelGainMoneyAnim : Component
{
    [Bound] private WheelLocalizationText _wheelText = null!;

    private readonly Listeners _listeners = new();

    public void OnAnim(BetItemData item)
    {
        _wheelText.SetContent(item);
        Node.Restart();
    }

    /// <summary>Called by its clip.</summary>
    public void OnAnimFinish() => Node.SetActive(false);

    protected override void Awake()
    {
        _listeners.On<BetItemData>(EventNames.WheelGainMoneyAnim, OnAnim);
        Node.SetActive(false);
    }

    protected override void OnDestroy() => _listeners.Clear();
}
