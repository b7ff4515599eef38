namespace Tidewarden.Client;

/// <summary>The unions' race for stars.</summary>
public sealed class UnionChampionshipMgr : ComponentSingleton<UnionChampionshipMgr>;
