namespace Tidewarden.Client;

/// <summary>The cash-out event.</summary>
public sealed class EarningOnlineMgr : ComponentSingleton<EarningOnlineMgr>;
