namespace Tidewarden.Client;

/// <summary>The wish tree event.</summary>
public sealed class WishTreeMgr : ComponentSingleton<WishTreeMgr>;
