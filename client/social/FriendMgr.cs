namespace Tidewarden.Client;

/// <summary>The player's friends.</summary>
public sealed class FriendMgr : ComponentSingleton<FriendMgr>;
