namespace Tidewarden.Client;

/// <summary>Rewarded videos.</summary>
public sealed class AdvertisingMgr : ComponentSingleton<AdvertisingMgr>;
