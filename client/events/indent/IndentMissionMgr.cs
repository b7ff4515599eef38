namespace Tidewarden.Client;

/// <summary>The event of orders to fill.</summary>
public sealed class IndentMissionMgr : ComponentSingleton<IndentMissionMgr>;
