namespace Tidewarden.Client;

/// <summary>The two places where a developer can force a value while trying something. As shipped they change nothing.</summary>
public static class HardCode
{
    public static int SelfIslandId(int islandId) => islandId;

    public static void Shield(ref AttackDefendType defendType)
    {
    }
}
