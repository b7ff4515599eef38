namespace Tidewarden.Client;

/// <summary>Trades between players.</summary>
public sealed class TradeSystemMgr : ComponentSingleton<TradeSystemMgr>;
