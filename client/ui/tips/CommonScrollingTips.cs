namespace Tidewarden.Client;

/// <summary>Up to three lines of text that pop up, rise and fade. <see cref="UIScrollingTips.ShowTips"/> takes the message.</summary>
public sealed class CommonScrollingTips : UIScrollingTips
{
    private const int MostTips = 3;
    private const float LiveSeconds = 2.5f, LineHeight = 42;

    [Bound] private Node _itemTemplate = null!;
    [Bound] private float _moveUpTime = 0.2f;
    [Bound] private float _hideTime = 0.5f;
    [Bound] private float _showDelayTime = 0.02f;
    [Bound] private float _showTime = 0.15f;

    protected override void Awake() => Initialize(MostTips, _itemTemplate, LiveSeconds, LineHeight);

    protected override void InitializeItem(Node itemObj, object tipsParam) =>
        itemObj.Get<CommonScrollingTipsItem>()?.SetMessageText((string)tipsParam);

    protected override void DisplayNewItem(UIScrollingTipsItem item)
    {
        Node row = item.ItemInstance!;
        item.AddTween(row.ScaleTo(row.LocalScale, _showTime).Delayed(_showDelayTime));
        row.LocalScale = new Vector3(0.1f, 0.1f, 1);
        row.Get<CanvasGroup>()?.Alpha = 0;
        Fade(item, 1, _showTime)?.Delayed(_showDelayTime);
    }

    protected override void DisplayItemMoveUp(
        UIScrollingTipsItem item, bool shouldDisappear, float destanation, Action<UIScrollingTipsItem>? onDisappearComplete)
    {
        Tween move = item.ItemInstance!.MoveLocalTo(new Vector3(0, destanation, 0), _moveUpTime);
        item.AddTween(move);
        if (!shouldDisappear) return;
        Fade(item, 0, _moveUpTime / 2);
        move.OnComplete(() => onDisappearComplete?.Invoke(item));
    }

    /// <summary>A row without a canvas group stays until it is pushed out.</summary>
    protected override void HideItemOnTimeOut(UIScrollingTipsItem itemObj, Action<UIScrollingTipsItem>? onDisappearComplete) =>
        Fade(itemObj, 0, _hideTime)?.OnComplete(() => onDisappearComplete?.Invoke(itemObj));

    private static Tween? Fade(UIScrollingTipsItem item, float alpha, float seconds)
    {
        if (item.ItemInstance?.Get<CanvasGroup>() is not { } group) return null;
        Tween.StopAll(group);
        Tween fade = group.FadeTo(alpha, seconds);
        item.AddTween(fade);
        return fade;
    }
}

public sealed class CommonScrollingTipsItem : Component
{
    [Bound] private Text? _textMessage = null;

    public void SetMessageText(string message) => _textMessage?.Value = message;
}
