namespace Tidewarden.Client;

/// <summary>Puts a cluster of heads on each island that friends are on. One cluster is open at a time.</summary>
public sealed class UIMapAerialViewFriendHeadManager : Component
{
    [Bound] private UIMapAerialViewFriendHead _objFriendHeadTemplate = null!;

    private readonly List<UIMapAerialViewFriendHead> _itemList = [];
    private readonly HashSet<int> _islandsWithHeads = [];

    /// <summary>Adds heads on the pages that have loaded since the last call. The player's island and the pages beyond it get none.</summary>
    public void InitFriendHead()
    {
        int current = MapDataManager.Instance.CurrentIslandId;
        int scene = MapUtil.GetSceneNumFromIslandNum(current);
        foreach (UIMapAerialViewIsland island in MapDataManager.Instance.IslandsGroupList.SelectMany(static group => group.IslandArr))
        {
            if (island.IslandId == current || MapUtil.GetSceneNumFromIslandNum(island.IslandId) > scene) continue;
            if (_islandsWithHeads.Add(island.IslandId))
                AddIslandFollow(island, transparent: false, (islandId, _) => HideTempPopupUisExcept(islandId));
        }
    }

    /// <param name="onHeadItemClick">Gets the island's id and the head's index.</param>
    public void AddIslandFollow(UIMapAerialViewIsland? island, bool transparent, Action<int, int>? onHeadItemClick)
    {
        if (island?.GetTextObject() is not { } label) return;

        // The list is as old as the login's first chart: a friend who has gone since has neither head nor name.
        MapIslandItemFriend[] listed = MapDataManager.Instance.GetFriendData(island.IslandId) ?? [];
        MapIslandItemFriend[] friends = Array.FindAll(listed, static friend => FriendMgr.Instance.HasFriendIncludingUnion(friend.uid));
        if (friends.Length == 0) return;

        UIMapAerialViewFriendHead cluster = MapUtil.DuplicateItem(_itemList, _objFriendHeadTemplate, _itemList.Count, null, 0.65f);
        cluster.Node.Name = $"Friends{island.IslandId}";
        cluster.RefreshFriendData(island.IslandId, friends);
        cluster.SetTransparent(transparent);
        cluster.FollowTarget(label);
        cluster.OnHeadIconItemClickEvent += onHeadItemClick;
    }

    public void HideTempPopupUis() => _itemList.ForEach(static cluster => cluster.HideTempPopupUis());

    public void HideTempPopupUisExcept(int islandId)
    {
        foreach (UIMapAerialViewFriendHead cluster in _itemList.Where(cluster => cluster.CurrentShowingIslandId != islandId))
            cluster.HideTempPopupUis();
    }

    public void ShowOrHide(bool visible) => _itemList.ForEach(cluster => cluster.ShowOrHide(visible));
}
