namespace Tidewarden.Client;

/// <summary>The lottery event.</summary>
public sealed class RazurLotteryMgr : ComponentSingleton<RazurLotteryMgr>;
