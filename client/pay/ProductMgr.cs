namespace Tidewarden.Client;

/// <summary>The catalogue of products.</summary>
public sealed class ProductMgr : ComponentSingleton<ProductMgr>;
