namespace Tidewarden.Client;

/// <summary>The big pack offer.</summary>
public sealed class BigPackMgr : ComponentSingleton<BigPackMgr>;
