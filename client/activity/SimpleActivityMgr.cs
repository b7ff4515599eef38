namespace Tidewarden.Client;

/// <summary>Activities that need no manager of their own.</summary>
public sealed class SimpleActivityMgr : ComponentSingleton<SimpleActivityMgr>;
