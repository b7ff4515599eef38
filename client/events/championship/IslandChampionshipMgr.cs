namespace Tidewarden.Client;

/// <summary>The players' race for stars.</summary>
public sealed class IslandChampionshipMgr : ComponentSingleton<IslandChampionshipMgr>;
