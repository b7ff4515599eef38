namespace Tidewarden.Client;

/// <summary>The reward of one battle.</summary>
public sealed class UIDungeonRewardItem : Component
{
    private const int NameLength = 6;

    [Bound] private Text _text = null!, _claimStatusText = null!;
    [Bound] private Button _btn = null!;
    [Bound] private Node _imgGo = null!, _own = null!, _helped = null!;

    private DungeonRewardInfoItem _info = null!;

    public void Init(DungeonRewardInfoItem entry)
    {
        _info = entry;
        bool isOwn = entry.uid == $"{Global.userData.uid}", isMultiple = entry.multiple > 1;
        string key = (isOwn, isMultiple) switch
        {
            (true, true) => "UI.Dungeon.RewardList.reward",
            (true, false) => "UI.Dungeon.RewardList.reward.noMultiple",
            (false, true) => "UI.Dungeon.RewardList.reward.assist",
            (false, false) => "UI.Dungeon.RewardList.reward.assist.noMultiple",
        };
        string bossName = Language.GetText("UI.Dungeon.BossName");
        string owner = Utils.ShortenNick(entry.name, NameLength);
        _text.Value = Language.GetText(key, bossName, owner, PropertyUtils.GetRewardDescription(entry.Reward), entry.multiple);
        _own.SetActive(isOwn);
        _helped.SetActive(!isOwn);
        _btn.Node.SetActive(entry.CanReward);
        _imgGo.SetActive(!entry.CanReward);
        _claimStatusText.Value = Language.GetText(entry.HasOutOfTime ? "Common.RewardFail" : "Common.claimReward");
    }

    protected override void Awake() => _btn.Clicked += Get;

    private void Get()
    {
        var reward = new DungeonRewardInfo(_info);
        DungeonMgr.Instance.Data!.LastRewardInfo = reward;
        UIManager.Open(WinID.UIDungeonReward, reward);
        UIManager.Instance.CloseWin(WinID.UIDungeonRewardList);
    }
}
