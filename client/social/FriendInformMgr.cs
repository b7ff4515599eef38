namespace Tidewarden.Client;

/// <summary>Notices about friends.</summary>
public sealed class FriendInformMgr : ComponentSingleton<FriendInformMgr>;
