namespace Tidewarden.Client;

/// <summary>Collects what an upgrade has brought.</summary>
public sealed class UIGuardCardUpgradeConfirm : UIWin<RewardData>
{
    [Bound] private Template _rewardItemPrefab = null!;
    [Bound] private Node _rewardParentTrans = null!;
    [Bound] private Button _claimButton = null!;

    private readonly List<RewardPreviewItem> _rewardItemList = [];

    public static IEnumerator Show(RewardData reward) => UIManager.Instance.OpenWin(WinID.UIGuardCardUpgradeConfirm, null, reward);

    protected override void OnAwake() => _claimButton.Clicked += static () => CoroutineProxy.Start(GuardCardMgr.Instance.GetGuardCardUpgradeReward());

    protected override void OnOpen(RewardData reward) => reward.ShowByAutoLoadPreviewItem(_rewardItemPrefab, _rewardParentTrans, _rewardItemList);

    [WindowSample(WinID.UIGuardCardUpgradeConfirm)]
    private static RewardData Sample()
    {
        var reward = new RewardData(PropertyNames.Star, 40);
        reward.AddReward(new RewardDetailData(PropertyNames.Energy, 100, 100));
        return reward;
    }
}
