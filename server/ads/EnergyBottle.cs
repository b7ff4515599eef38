namespace Tidewarden.Server;

/// <summary>Energy for whoever has run out of it. Once it has been promised, it is kept, also if some comes back during the film.</summary>
internal sealed class EnergyBottle : Feature, IAdScene
{
    private const string Scene = "tili";

    public IEnumerable<string> AdScenes => [Scene];

    public ZALT_ERR Ask(Player player, string scene, JsonObject data)
    {
        if (player.Energy > MostOf(player)) return ZALT_ERR.EVideoadHasTili;
        DayOf(player).IsConfirmed = true;
        return ZALT_ERR.Init;
    }

    public ZALT_ERR Pay(AdClaim claim)
    {
        Player player = claim.Player;
        if (!DayOf(player).IsConfirmed && player.Energy > MostOf(player)) return ZALT_ERR.EVideoadHasTili;

        // The client leaves the bottle there while the player is still short of energy.
        DayOf(player).IsConfirmed = player.Energy + claim.Prizes.Sum(prize => prize.Amount) <= MostOf(player);
        return ZALT_ERR.Init;
    }

    private int MostOf(Player player) => Get<AdScenes>().Find(player, Scene)!.Number;

    private SceneDay DayOf(Player player) => Get<AdScenes>().DayOf(player, Scene);
}
