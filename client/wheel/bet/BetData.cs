namespace Tidewarden.Client;

/// <summary>The bet: what a spin costs, and by how much its prize is multiplied.</summary>
public static class BetData
{
    public static int Multiple { get; private set; } = 1;

    public static int SavedMultiple { get; set; } = 1;

    public static int UnlockedMultiple => 1;

    public static bool Inited => true;

    public static void SetMultiple(int multiple) => Multiple = SavedMultiple = multiple;

    public static void SetUseableMultiples(int energy)
    {
    }

    public static BetItemData?[] GetDatasFromMultiple(int multiple) => [.. Wheel.Data.items.Select(item => new BetItemData(item, multiple))];
}
