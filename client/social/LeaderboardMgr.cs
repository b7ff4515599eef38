namespace Tidewarden.Client;

/// <summary>The rankings.</summary>
public sealed class LeaderboardMgr : ComponentSingleton<LeaderboardMgr>;
