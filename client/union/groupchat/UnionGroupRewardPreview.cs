namespace Tidewarden.Client;

/// <summary>What the first chat group brings, while it still does.</summary>
public sealed class UnionGroupRewardPreview : Component
{
    private readonly Listeners _listeners = new();

    [Bound] private RewardPreviewItem _rewardPreviewItem = null!;

    protected override void Awake()
    {
        _listeners.On(EventNames.UnionGroupRewardUpdate, Show);
        Show();
    }

    protected override void OnDestroy() => _listeners.Clear();

    private void Show()
    {
        UnionGroupData group = UnionGroupMgr.Instance.GroupData;
        _rewardPreviewItem.SetItem(group.FirstBind ? group.GetBindGroupReward() : null);
    }
}
