namespace Tidewarden.Client;

/// <summary>The names of an island's two archives.</summary>
public sealed class IslandAsset(int islandId)
{
    public string IslandAssetBundleName { get; } = $"island_{islandId}";

    public string UIIslandAssetBundleName { get; } = $"ui_island_{islandId}";

    public static string GetIslandNameById(int islandId) => Language.GetText($"IslandConf.IslandName.{islandId}");
}
