namespace Tidewarden.Client;

/// <summary>The invitation bingo.</summary>
public sealed class BingoInviteMgr : ComponentSingleton<BingoInviteMgr>;
