namespace Tidewarden.Client;

/// <summary>Whom the panel of invitations lists.</summary>
internal interface IDungeonInviteRows
{
    void SetupFriendList(UIDungeonInvite panel, VirtualList list);
}

internal sealed class DungeonInviteFriends(List<FriendData> friends) : IDungeonInviteRows
{
    public void SetupFriendList(UIDungeonInvite panel, VirtualList list)
    {
        panel.FillToggles(friends);
        list.GetItemPrefabIndex = static _ => 0;
        list.OnRequestItem = item =>
        {
            UIDungeonInviteItem row = item.Node.Require<UIDungeonInviteItem>();
            row.SetData(friends[item.Index]);
            row.SetToggle(panel.GetToggleStatus(row.Uid));
        };
        list.Rebuild(friends.Count);
    }
}

internal sealed class DungeonInviteStrangers : IDungeonInviteRows
{
    public void SetupFriendList(UIDungeonInvite panel, VirtualList list) => Fill(list, () => !panel.IsDestroyed);

    /// <summary>Lists players whom one can befriend, once they are known.</summary>
    /// <param name="isWanted">Whether the list is still to be filled then.</param>
    /// <param name="counted">Told how many there are, before the list is filled.</param>
    public static void Fill(VirtualList list, Func<bool> isWanted, Action<int>? counted = null)
    {
        if (!FriendMgr.Instance.Recommendations.TryGetMoreRecommendData(isDone => Show(isDone))) Show(true);

        void Show(bool isDone)
        {
            if (!isDone || !isWanted()) return;
            List<RelationData> strangers = FriendMgr.Instance.Recommendations.GetRecommendsIn1stPage();
            counted?.Invoke(strangers.Count);
            list.GetItemPrefabIndex = static _ => 1;
            list.OnRequestItem = item => item.Node.Require<UIMyNewFriend>().Init(strangers[item.Index], isHeadClick: false);
            list.Rebuild(strangers.Count);
        }
    }
}

/// <summary>A friend who can be called.</summary>
public sealed class UIDungeonInviteItem : Component
{
    private const int NameLength = 6;

    [Bound] private Toggle _toggle = null!;
    [Bound] private Text _unionName = null!;
    [Bound] private Image _unionFlag = null!;
    [Bound] private PlayerInfoUI _nick = null!;
    [Bound] private FriendSrcIcon _src = null!;
    [Bound] private CanvasGroup _group = null!;

    public int Uid { get; private set; }

    public void SetData(FriendData friend)
    {
        Uid = friend.Uid;
        _nick.Init(friend.BaseData, NameLength);
        DungeonUnionMark.Show(friend, _unionName, _unionFlag);

        // A friend with an old version cannot come.
        _group.Grey = !UIDungeonInvite.IsMeetVersion(Uid);
        _src.SetIcon(friend);
    }

    public void SetToggle(bool active) => _toggle.SetSilently(active);

    protected override void Awake() => _toggle.Changed += Click;

    private void Click(bool on)
    {
        if (UIDungeonInvite.mInstance is not { } panel) return;
        if (!UIDungeonInvite.IsMeetVersion(Uid))
        {
            TopTip.Show(Language.GetText("UI.Dungeon.InviteFriend.Version"));
            SetToggle(false);
            return;
        }

        if (Uid == FriendData.NpcUid)
        {
            on = true;
            SetToggle(true);
        }

        panel.ChangeToggle(Uid, on);
    }
}

internal static class DungeonUnionMark
{
    private const int NameLength = 6;

    /// <summary>Nothing for a friend without a union.</summary>
    public static void Show(FriendData friend, Text name, Image flag)
    {
        bool isMember = friend.familyName != "";
        name.Node.SetActive(isMember);
        flag.Node.SetActive(isMember);
        if (!isMember) return;
        name.Value = Utils.ShortenNick(friend.familyName, NameLength);
        flag.Sprite = Global.GetUnionFlag(friend.familyIcon);
    }
}
