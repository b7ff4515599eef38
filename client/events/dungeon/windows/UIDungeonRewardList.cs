namespace Tidewarden.Client;

/// <summary>The rewards of all battles: to be claimed, claimed, and out of time.</summary>
public sealed class UIDungeonRewardList : UIWin
{
    [Bound] private Node _loading = null!;
    [Bound] private NoMessageWrapper _noReward = null!;
    [Bound] private VirtualList _virtualList = null!;

    private List<DungeonRewardInfoItem> _entries = [];

    protected override void OnAwake()
    {
        _virtualList.OnRequestItem = item => item.Node.Require<UIDungeonRewardItem>().Init(_entries[item.Index]);
        _noReward.SetText(Language.GetText("UI.Dungeon.RewardList.NoReward", Language.GetText("UI.Dungeon.BossName")));
    }

    protected override void OnStart() => Global.Assets.loadingPrefab?.Instantiate(_loading);

    protected override void OnOpen(object? openParams)
    {
        _noReward.Node.SetActive(false);
        Show(DungeonMgr.Instance.Data?.rewardInfo ?? []);
        _loading.SetActive(_entries.Count == 0);
        Run(DungeonMgr.Instance.Request(URLs.DungeonRewardList, RequestCallback));
    }

    private void RequestCallback(JsonObject? reply)
    {
        _loading.SetActive(false);
        if (reply.GetRequestRet() != 0)
        {
            ErrorCodeHelper.ProcessErrorCodeGenerally(reply.GetRequestRet());
            return;
        }

        if (DungeonMgr.Instance.Data is { } data)
        {
            data.ParseRewardList(reply!);
            EventCenter.Invoke(EventNames.DungeonGetAssistReward);
            Show(data.rewardInfo);
        }

        _noReward.Node.SetActive(_entries.Count == 0);
    }

    private void Show(IEnumerable<DungeonRewardInfoItem> entries)
    {
        _entries = [.. entries];
        _virtualList.Rebuild(_entries.Count);
    }
}
