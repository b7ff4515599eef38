namespace Tidewarden.Client;

public enum BuildIslandRewardItemType { RushIsland, PassIsland }

public sealed record BuildRewardPreviewData(RewardData? Reward, string Title, BuildIslandRewardItemType Type);

/// <summary>A row of the gift box's bubble: the reward for finishing the island, or the rush event's with its time.</summary>
public sealed class UIBuildIslandRewardItem : Component
{
    private const float MoreThanTwoRewardsSpace = 42, TwoRewardsSpace = 72;

    [Bound] private Template _itemPrefab = null!;
    [Bound] private Text _title = null!;
    [Bound] private Text _timeText = null!;
    [Bound] private HorizontalLayout _layout = null!;

    private readonly List<RewardPreviewItem> _itemList = [];
    private BuildRewardPreviewData? _rewardPreiviewData;

    public void Initialized(BuildRewardPreviewData data)
    {
        _rewardPreiviewData = data;
        if (IsRunning) SetContent();
    }

    public void SetContent()
    {
        _title.Value = _rewardPreiviewData?.Title ?? "";
        SetReward();
        StopRoutines();
        Run(SetCountDown());
    }

    public void SetReward()
    {
        if (_rewardPreiviewData?.Reward is not { } reward) return;
        while (_itemList.Count < reward.RewardCount) _itemList.Add(CreatePreviewItem());
        reward.ShowForRewardPreviewItem(_itemList);
        _layout.Spacing = reward.RewardCount switch
        {
            < 3 => TwoRewardsSpace,
            var count => Math.Min(MoreThanTwoRewardsSpace, (_layout.Node.Rect!.Width - count * _itemList[0].Node.Rect!.Width) / (count - 1)),
        };
    }

    public IEnumerator SetCountDown()
    {
        if (_rewardPreiviewData?.Type != BuildIslandRewardItemType.RushIsland) yield break;
        _timeText.Node.SetActive(true);
        yield return PlanetUpgradeMgr.Instance.CountDown(_timeText, Language.GetText("RushIslandRewardLeftTime"));
        _timeText.Node.SetActive(false);
    }

    protected override void OnEnable() => SetContent();

    private RewardPreviewItem CreatePreviewItem() => _itemPrefab.Instantiate<RewardPreviewItem>(_layout.Node);
}
