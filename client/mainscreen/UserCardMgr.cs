namespace Tidewarden.Client;

/// <summary>Players' profile cards.</summary>
public sealed class UserCardMgr : ComponentSingleton<UserCardMgr>;
