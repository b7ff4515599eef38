namespace Tidewarden.Client;

/// <summary>Gift bags offered for an achievement.</summary>
public sealed class AchieveGiftBagMgr : ComponentSingleton<AchieveGiftBagMgr>;
