namespace Tidewarden.Client;

/// <summary>Which functions the player has unlocked.</summary>
public sealed class FucUnlockMgr : ComponentSingleton<FucUnlockMgr>;
