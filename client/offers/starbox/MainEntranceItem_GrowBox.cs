namespace Tidewarden.Client;

/// <summary>The star box on the main screen, with what it holds. It hops while there is something new about it.</summary>
public sealed class MainEntranceItem_GrowBox : MainEntranceItem
{
    [Bound] private Button _button = null!;
    [Bound] private Image _boxImage = null!;
    [Bound] private ClipPlayer _boxAnimator = null!;
    [Bound] private RewardPreviewItem _rewardItem = null!;

    private static GrowBoxData? Box => GrowBoxMgr.Instance.Data;

    protected override void OnItemAwake() => _button.Clicked += OnClick;

    protected override void OnItemEnable() => Listeners.On(EventNames.RefreshActivityStatus, OnActivityNoticeChange);

    protected override void OnActivityNoticeChange(object? args)
    {
        base.OnActivityNoticeChange(args);
        SetContent();
    }

    protected override void SetContent() => _rewardItem.SetItem(Box?.CurrentReward);

    protected override void SetNotice()
    {
        if (Box is not { } box) return;
        bool isActive = !box.hasCheck || box.IsShowNotice();
        _redPointGO?.SetActive(isActive);
        _boxAnimator.Enabled = isActive;
        if (!isActive) _boxAnimator.Node.LocalScale = Vector3.One; // it may have stopped in mid-hop
        Utils.SetImageGreyStatus(_boxImage, isActive || box.CurrentReachTargetIndex >= 0);
    }
}
