namespace Tidewarden.Client;

/// <summary>The notice board.</summary>
public sealed class NoticeBoardMgr : ComponentSingleton<NoticeBoardMgr>;
