namespace Tidewarden.Client;

/// <summary>The dungeon event.</summary>
public sealed class DungeonMgr : ComponentSingleton<DungeonMgr>;
