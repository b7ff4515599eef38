namespace Tidewarden.Client;

/// <summary>The entrance of the activity panel. It shows the marks of what is in the panel, and spins when that closes.</summary>
public sealed class MainEntranceItem_Activity : MainEntranceItem_Normal
{
    private const float SpinDegrees = 720, SpinSeconds = 0.6f;

    protected override void OnItemEnable() => Listeners.On(EventNames.OnActionActivityPanelClose, RotateIcon);

    protected override void OnActivityNoticeChange(object? args)
    {
        if (Data is not null && args is string id && ActivityCenterMgr.Instance.IsActivityOnPosition(id, ActivityPosition.ActivityPanel))
            SetNotice();
    }

    protected override void RotateIcon()
    {
        Node icon = _icon.Node;
        Tween.StopAll(icon);
        icon.LocalRotation = Quaternion.Identity;
        icon.RotateBy(Vector3.UnitZ * -SpinDegrees, SpinSeconds).Eased(Ease.OutBack).OnComplete(() => icon.LocalRotation = Quaternion.Identity);
    }
}
