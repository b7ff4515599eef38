namespace Tidewarden.Client;

/// <summary>The player's friends.</summary>
public sealed class FriendMgr : ComponentSingleton<FriendMgr>
{
    internal Dictionary<int, FriendData> Friends { get; } = [];

    /// <summary>Null for a player who is no friend.</summary>
    public FriendData? GetFriendByUid(int uid) => Friends.GetValueOrDefault(uid);

    public List<FriendData> GetAllFriendList() => [.. Friends.Values];

    public void SetOnlineStatus(int uid, bool online) => GetFriendByUid(uid)?.isOnline = online;
}
