namespace Tidewarden.Client;

/// <summary>The subscriber's gift of the day. However the window is closed, the gift is taken.</summary>
public sealed class UIVipSubscriptionReward : UIWin<RewardDisplayInfo>
{
    private const float SpacingOfFew = 97, SpacingOfMany = 67;

    [Bound] private Button _getButton = null!;
    [Bound] private Template _rewardItemPrefab = null!;
    [Bound] private HorizontalLayout _rewardAnchorTrans = null!;

    private readonly List<RewardPreviewItem> _rewardItemList = [];
    private RewardDisplayInfo? _reward;

    protected override void OnAwake() => _getButton.Clicked += CloseWithoutParam;

    protected override void OnOpen(RewardDisplayInfo reward)
    {
        _reward?.ModifyPropertyDirectly();
        _reward = reward;
        _rewardAnchorTrans.Spacing = _reward.commonRewardData.RewardCount <= 2 ? SpacingOfFew : SpacingOfMany;
        _reward.commonRewardData.ShowByAutoLoadPreviewItem(_rewardItemPrefab, _rewardAnchorTrans.Node, _rewardItemList);
        AudioPlayer.Play("VipGift.mp3");
    }

    protected override void OnClose()
    {
        base.OnClose();
        RewardDisplayInfo? gift = _reward;
        _reward = null;
        gift?.Collect();
    }

    [WindowSample(WinID.UIVipSubscriptionReward)]
    private static RewardDisplayInfo Sample()
    {
        List<RewardDetailData> gift =
            [new(PropertyNames.Diamond, 40, 40), new(PropertyNames.Energy, 30, 30), new(PropertyNames.Money, 500_000, 500_000)];
        return new RewardDisplayInfo(new RewardData(gift));
    }
}
