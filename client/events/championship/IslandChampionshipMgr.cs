namespace Tidewarden.Client;

/// <summary>The players' race for stars.</summary>
public sealed class IslandChampionshipMgr : ComponentSingleton<IslandChampionshipMgr>
{
    /// <summary>Null until it has been loaded.</summary>
    public Sprite? ScoreIconSprite => null;

    /// <summary>Whether wheel results of this type score in a running championship.</summary>
    public bool IsSocialTypeActive(string type) => false;
}
