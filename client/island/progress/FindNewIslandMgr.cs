namespace Tidewarden.Client;

/// <summary>Finishing an island and sailing to the next.</summary>
public sealed class FindNewIslandMgr : ComponentSingleton<FindNewIslandMgr>
{
    public bool IsPlayingFindIsland { get; internal set; }
}
