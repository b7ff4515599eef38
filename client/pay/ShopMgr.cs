namespace Tidewarden.Client;

/// <summary>The shop's tables.</summary>
public sealed class ShopMgr : ComponentSingleton<ShopMgr>;
