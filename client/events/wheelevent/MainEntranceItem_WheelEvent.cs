namespace Tidewarden.Client;

/// <summary>The wheel challenge's entrance. Its picture depends on the kind of the event.</summary>
public sealed class MainEntranceItem_WheelEvent : MainEntranceItem
{
    [Bound] private Button _button = null!;
    [Bound] private UICdnImage _iconImage = null!;
    [Bound] private Sprite _usualIcon = null!;

    protected override void OnItemAwake() => _button.Clicked += OnClick;

    protected override void SetContent() => WheelEventIcon.Download(_iconImage, WheelEventMgr.Instance.EntranceIconUrl, _usualIcon);
}
