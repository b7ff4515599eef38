namespace Tidewarden.Client;

/// <summary>The file "Kinds" in an island's archive of cards: the kind of building in each slot, by its name in the text keys.</summary>
[Asset(".kinds")]
public sealed class BuildingKinds(string[] kinds)
{
    public static BuildingKinds Read(AssetFile file) => new(file.Text.Split(' '));

    public string NameOf(int slot) => Language.GetText("IslandConf.BuildingName." + kinds[slot]);
}
