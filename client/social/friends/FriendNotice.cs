namespace Tidewarden.Client;

/// <summary>A notice whose sender is named by a friend's id. One who is not in the table of friends goes by the push's own profile keys.</summary>
public abstract class FriendNotice : OnlineInformData
{
    protected FriendNotice(HandleType handleType, int friendUid, JsonNode? push, bool isFriend) : base(handleType, push.GetString("name"), isFriend)
    {
        SetHead(push);
        if (FriendMgr.Instance.GetFriendByUid(friendUid)?.BaseData is { } friend) (Nick, headUrl) = (friend.Name, friend.HeadUrl);
    }
}
