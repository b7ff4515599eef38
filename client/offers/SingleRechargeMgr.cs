namespace Tidewarden.Client;

/// <summary>The event that rewards a single purchase.</summary>
public sealed class SingleRechargeMgr : ComponentSingleton<SingleRechargeMgr>;
