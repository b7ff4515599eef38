namespace Tidewarden.Client;

/// <summary>Friends made in the game, then the members of the union, then recommendations.</summary>
public sealed class UIInGameFriendList(UIMyFriendsSpins page) : FriendListPanelBase(page)
{
    // A friend's entry, a heading's text key, or a recommended player.
    private readonly List<object> _rows = [];

    protected override bool IsWaitingForData =>
        base.IsWaitingForData || FriendMgr.Instance.Recommendations is { IsRequestingRecommendList: true, IsRequestRecommendListBack: false };

    protected override int CollectRows()
    {
        _rows.Clear();
        _rows.AddRange(Gifts.GetAllFriendList(FriendType.NPC, FriendType.Nearby, FriendType.Search));
        AddSection("UI.MyFriends.unionMark", [.. Gifts.GetAllFriendList(FriendType.union)]);

        // The page of recommendations is older than the friendships that it has led to.
        AddSection("UI.MyFriends.newFriends.recommend",
            [.. FriendMgr.Instance.Recommendations.GetRecommendsIn1stPage().Where(entry => !FriendMgr.Instance.HasFriendExceptUnion(entry.Uid))]);
        return _rows.Count;
    }

    protected override int GetFriendsItemPrefabIndex(int index) => _rows[index] switch
    {
        string => HeaderRow,
        RelationData => RecommendRow,
        _ => FriendRow,
    };

    protected override void OnRequestFriendItem(VirtualListItem item)
    {
        switch (_rows[item.Index])
        {
            case FriendSendEnergyData friend: item.Node.Require<UIMyFriend>().Init(friend.uid, Page); break;
            case RelationData stranger: item.Node.Require<UIMyRecommend>().Init(stranger); break;
            case string heading: item.Node.GetBelow<Text>()!.Value = Language.GetText(heading); break;
        }
    }

    private void AddSection(string heading, object[] rows)
    {
        if (rows.Length > 0) _rows.AddRange([heading, .. rows]);
    }
}
