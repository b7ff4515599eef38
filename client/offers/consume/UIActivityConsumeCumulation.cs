namespace Tidewarden.Client;

/// <summary>The rewards for how often the player has drawn.</summary>
[EndsWith(ActivityName.Consume)]
public sealed class UIActivityConsumeCumulation : UIWin
{
    [Bound] private Text _txtCumulationTimes = null!;
    [Bound] private Node _itemPrefab = null!;
    [Bound] private ScrollView _scrollRect = null!;
    [Bound] private Node _itemContainer = null!;

    private readonly List<UIConsumeCumulationItem> _itemList = [];

    private static ConsumeMgr Mgr => ConsumeMgr.Instance;

    protected override void OnOpen(object? openParams)
    {
        _itemPrefab.SetActive(false);
        while (_itemList.Count < Mgr.CumulationRewardsCount)
            _itemList.Add(_itemPrefab.Copy(_itemContainer).Require<UIConsumeCumulationItem>());
        foreach ((int index, UIConsumeCumulationItem item) in _itemList.Index())
        {
            item.Node.SetActive(index < Mgr.CumulationRewardsCount);
            item.Init(index);
        }

        _txtCumulationTimes.Value = Language.GetText("UI.Consume.cumulationTimes", Mgr.CumulationTimes);
        Run(SetListPos());
    }

    /// <summary>The first that is not claimed stands at the top.</summary>
    private IEnumerator SetListPos()
    {
        yield return null;
        int first = Enumerable.Range(0, Mgr.CumulationRewardsCount).FirstOrDefault(static index => !Mgr.IsClaimed(index));
        float hidden = _scrollRect.Content!.Rect!.Height - _scrollRect.Rect.Height;
        _scrollRect.VerticalPosition = first < 1 || hidden <= 0 ? 1 : Math.Max(0, 1 - _itemList[0].Rect.Height * first / hidden);
    }
}

/// <summary>One of them: to be reached, to be claimed, or claimed.</summary>
public sealed class UIConsumeCumulationItem : Component
{
    [Bound] private List<RewardPreviewItem> _rewardItems = [];
    [Bound] private Button _btnClaim = null!;
    [Bound] private Node _doneMark = null!;
    [Bound] private Text _title = null!;

    private int _index;

    public void Init(int index)
    {
        _index = index;
        ConsumeCumulationReward reward = ConsumeMgr.Instance.GetCumulationReward(index);
        bool isClaimed = ConsumeMgr.Instance.IsClaimed(index);
        _title.Value = Language.GetText("UI.Consume.cumulationItemTitle", reward.CumulationTimes);
        _btnClaim.Node.SetActive(!isClaimed);
        _btnClaim.Interactable = ConsumeMgr.Instance.IsAchieve(index);
        _doneMark.SetActive(isClaimed);
        reward.Rewards.ShowForRewardPreviewItem(_rewardItems);
    }

    protected override void Awake()
    {
        _btnClaim.Clicked += () => CoroutineProxy.Start(ConsumeMgr.Instance.RequestCumulationRewards(_index + 1, isClaimed =>
        {
            if (isClaimed && !IsDestroyed) Init(_index);
        }));
    }
}
