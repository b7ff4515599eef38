using System.Text;

namespace Tidewarden.Client;

/// <summary>"Kinds" in an island's archive of cards: which recipe stands in each slot.</summary>
[Asset(".kinds")]
public sealed class BuildingKinds(string[] kinds)
{
    public static BuildingKinds Read(AssetFile file) => new(Encoding.UTF8.GetString(file.Bytes).Split(' '));

    public string NameOf(int slot) => Language.GetText("IslandConf.BuildingName." + kinds[slot]);
}
