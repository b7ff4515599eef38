namespace Tidewarden.Client;

/// <summary>The super gift bag.</summary>
public sealed class SuperGiftBagMgr : ComponentSingleton<SuperGiftBagMgr>;
