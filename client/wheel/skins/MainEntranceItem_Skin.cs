namespace Tidewarden.Client;

/// <summary>The pot of paint beside the wheel, which leads to its skins.</summary>
public sealed class MainEntranceItem_Skin : MainEntranceItem
{
    [Bound] private Button3D _button = null!;
    [Bound] private RaycastHelper _tap = null!;

    /// <summary>All that is seen of it.</summary>
    [Bound] private Node _figure = null!;

    private readonly Listeners _listeners = new();

    protected override Node GuideTarget => _button.Node;

    /// <summary>Whether the pot is hidden: the skin selector needs its place, and in a seal round the water covers the pier.</summary>
    private static bool IsAway => Global.Camera?.Status is CameraStatus.Skin or CameraStatus.Seal;

    protected override void OnItemAwake()
    {
        SkinSystemMgr.Instance.RegisterActEntranceTrans(_button.Node);
        GuideMgr.Instance.SetTarget(GuideTargetID.ActivitySkinSystemBtn, _button.Node, GuideTargetType.Scene);
        _tap.OnClick = _button.HandleClick;
        _button.OnClick += () =>
        {
            if (WheelButtonMgr.Instance.IsCanResponseClickSignal()) OnClick();
        };
        _listeners.On(EventNames.CameraStatus, Refresh);
        _listeners.On(EventNames.RefreshActivityStatus, Refresh);
        _listeners.On(EventNames.FucUnlockGuideComplete, Refresh);
        Refresh();
    }

    protected override void OnItemDestory() => _listeners.Clear();

    protected override void SetNotice() => _newFlagGO?.SetActive(!IsAway && Data is { IsNotice: true, IsActive: true });

    // The pot is there as soon as the skins are unlocked, since the guide that points at it begins right after that.
    private void Refresh()
    {
        _figure.SetActive(!IsAway && FucUnlockMgr.Instance.GetFucUnlockStateById(ActivityName.SkinSystem));
        SetNotice();
    }
}
