namespace Tidewarden.Client;

/// <summary>The unions' race for stars.</summary>
public sealed class UnionChampionshipMgr : ComponentSingleton<UnionChampionshipMgr>
{
    /// <summary>The place of the player's union.</summary>
    public string UnionChampionshipRank { get; private set; } = "";

    public int UnionChampionshipStar { get; private set; }
}
