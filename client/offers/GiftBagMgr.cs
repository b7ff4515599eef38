namespace Tidewarden.Client;

/// <summary>The gift bags on offer.</summary>
public sealed class GiftBagMgr : ComponentSingleton<GiftBagMgr>;
