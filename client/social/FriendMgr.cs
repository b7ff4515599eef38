namespace Tidewarden.Client;

/// <summary>The player's friends.</summary>
public sealed class FriendMgr : ComponentSingleton<FriendMgr>
{
    /// <summary>Null for a player who is no friend.</summary>
    public FriendData? GetFriendByUid(int uid) => null;
}
