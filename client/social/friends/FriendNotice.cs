namespace Tidewarden.Client;

/// <summary>A notice whose sender is named by a friend's id. One who is not in the table of friends goes by the push's own profile keys.</summary>
public abstract class FriendNotice : OnlineInformData
{
    public override bool IsAwaited => TradesWithFriendsAttribute.IsInFront;

    protected FriendNotice(HandleType handleType, int friendUid, JsonNode? push, bool isFriend) : base(handleType, push.GetString("name"), isFriend)
    {
        SetHead(push);
        if (!FriendMgr.Instance.HasFriendIncludingUnion(friendUid) || friendUid == FriendData.NpcUid) return;
        FriendData friend = FriendMgr.Instance.GetFriendByUid(friendUid);
        Nick = friend.Name;
        headUrl = friend.HeadUrl;
    }
}
