namespace Tidewarden.Client;

/// <summary>What happened to the player while they were away.</summary>
public sealed class MessageCenterMgr : ComponentSingleton<MessageCenterMgr>;
