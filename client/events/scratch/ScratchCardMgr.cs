namespace Tidewarden.Client;

/// <summary>The scratch card event.</summary>
public sealed class ScratchCardMgr : ComponentSingleton<ScratchCardMgr>;
