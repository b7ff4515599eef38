namespace Tidewarden.Client;

/// <summary>Calling back friends who stopped playing.</summary>
public sealed class RecallMgr : ComponentSingleton<RecallMgr>;
