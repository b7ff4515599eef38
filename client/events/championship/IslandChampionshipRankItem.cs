namespace Tidewarden.Client;

/// <summary>A competitor's row, with the reward of its rank.</summary>
public sealed class IslandChampionshipRankItem : Component
{
    private const int NameLength = 4, DragonBox = 5;
    private const float FrameScale = 1.28f, TipShift = 25;

    [Bound] private Text _rankText = null!;
    [Bound] private Text _raiseStarNumText = null!;
    [Bound] private Image _rankImg = null!;

    /// <summary>The medals of the first three.</summary>
    [Bound] private Sprite[] _rankSprite = [];
    [Bound] private PlayerInfoUI _nickInfo = null!;
    [Bound] private List<RewardPreviewItem> _rewardItemList = [];
    [Bound] private Node _rewardArea = null!;
    [Bound] private Node _selfItemBgGo = null!;

    private IslandChampionshiptRankItemData _itemData = new();
    private int _rankIndex;
    private Action<Vector3, int>? _tapShowItemAction;

    public void Init(IslandChampionshiptRankItemData itemData, Action<Vector3, int> tapShowItemAction)
    {
        _itemData = itemData;
        _rankIndex = itemData.rank;
        _tapShowItemAction = tapShowItemAction;
        InitRank();
        InitUserInfo();
        InitReward();
        Node.Get<SkinUI>()?.SetupSkin();
    }

    protected override void Awake() => _rankImg.Node.SetActive(false);

    private static bool IsDragonGuardcardBox(RewardDetailData detail) =>
        detail.PropertyKey == PropertyNames.GuardCardBox && detail.SubKey == DragonBox;

    private void InitRank()
    {
        Sprite? medal = _rankSprite.ElementAtOrDefault(_rankIndex - 1);
        _rankImg.Node.SetActive(medal is not null);
        _rankImg.Sprite = medal;
        _rankText.Value = medal is null ? $"{_rankIndex}" : "";
        _raiseStarNumText.Value = $"{_itemData.actScore}";
    }

    private void InitUserInfo()
    {
        _nickInfo.Init(_itemData.BaseData, NameLength);
        _nickInfo.headFrameImage?.Node.LocalScale = new Vector3(FrameScale);
        _selfItemBgGo.SetActive(_itemData.BaseData.Uid == Global.userData.uid);
    }

    private void InitReward()
    {
        IslandChampionshipData data = IslandChampionshipMgr.Instance.Data;
        RewardData? reward = _itemData.rewardData;
        bool shown = _rankIndex <= data.HaveRewardRank && data.RankRewardCfgDic.Count >= _rankIndex && reward is { RewardCount: > 0 };
        _rewardArea.SetActive(shown);
        if (!shown) return;
        reward!.ShowForRewardPreviewItem(_rewardItemList);
        foreach (RewardPreviewItem item in _rewardItemList.Where(item => item.Node.Active && item.Node.Get<Button>() is null))
        {
            if (item.Data!.PropertyKey != PropertyNames.UniversalCard && !IsDragonGuardcardBox(item.Data)) continue;
            item.Node.Add<Button>(made => made.Transition = Transition.None).Clicked += () => ShowTipsDesc(item);
        }
    }

    private void ShowTipsDesc(RewardPreviewItem item)
    {
        if (item.Data is not { } reward) return;
        if (IsDragonGuardcardBox(reward))
        {
            Vector3 beside = item.Node.LocalPosition + Vector3.UnitX * TipShift;
            _tapShowItemAction?.Invoke(_rewardArea.ToWorld(beside), reward.SubKey);
        }
        else if (reward.PropertyKey == PropertyNames.UniversalCard)
        {
            UIManager.Open(WinID.UILittleTipUp, new UILittltTip.Param(item.Node, Language.GetText("GuardCard.UCard.Tips"), new Vector2(TipShift, 0)));
        }
    }
}
