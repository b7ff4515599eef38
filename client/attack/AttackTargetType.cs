namespace Tidewarden.Client;

/// <summary>How the target of an attack was chosen.</summary>
public static class AttackTargetType
{
    public const int Random = 0, Revenge = 1, Friend = 2, Wanted = 3, SecondDegreeFriend = 5, Boom = 6, Help = 7, IslandChampion = 8;

    /// <summary>Empty for a number that is no kind.</summary>
    public static string GetTypeString(int type) => type switch
    {
        Random => nameof(Random),
        Revenge => nameof(Revenge),
        Friend => nameof(Friend),
        Wanted => nameof(Wanted),
        SecondDegreeFriend => nameof(SecondDegreeFriend),
        Boom => nameof(Boom),
        Help => nameof(Help),
        IslandChampion => nameof(IslandChampion),
        _ => "",
    };
}
