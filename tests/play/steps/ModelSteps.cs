using Tidewarden.Client;

namespace Tidewarden.Play;

/// <summary>Looking at the generated islands, without the game.</summary>
public static class ModelSteps
{
    private const string Effects = "Sync/Sync_Island/";

    [Step("show-island", "puts island N into the gallery view that is shown; each of five slots is a level, 4d for a damaged one, r or 0")]
    public static PlaySession ShowIsland(this PlaySession play, int id, string slots = "5,5,5,5,5")
    {
        Node island = NodeSearch.Find("Island") ?? throw new PlayFailure("show Gallery/IslandView or Gallery/PierView first");
        island.DestroyChildren();
        AssetBundleOperation load = AssetBundleManager.Load($"island_{id}");
        play.Until(() => load.IsDone, () => $"island {id} has not loaded");
        Archive archive = load.Bundle ?? throw new PlayFailure($"there is no island {id}");
        Template Named(string name) => archive.Load<Template>(name) ?? throw new PlayFailure($"island {id} has no {name}");
        IslandConfig config = archive.Load<IslandConfig>("Config")!;

        Named("Land").Instantiate(island);
        foreach ((int slot, string state) in slots.Split(',').Index())
        {
            if (state == "r")
            {
                Node ruin = GameAssets.Load<Template>(Effects + "BuildingDestory")!.Instantiate(island);
                (ruin.LocalPosition, ruin.LocalEuler, ruin.LocalScale) = config.destory[slot];
            }
            else if (state is [var level, 'd'])
            {
                Named($"{slot + 1}_{level}_1").Instantiate(island);
                GameAssets.Load<Template>(Effects + "BuildingDamage")!.Instantiate(island).LocalPosition = config.damage[slot];
            }
            else if (state != "0") Named($"{slot + 1}_{state}_0").Instantiate(island);
        }

        return play.Frames(1);
    }
}
