namespace Tidewarden.Server;

/// <summary>Eight prizes, of which a film wins one.</summary>
internal sealed class AdLottery : Feature, IAdScene
{
    private const string Scene = "lottery";

    public IEnumerable<string> AdScenes => [Scene];

    public ZALT_ERR Ask(Player player, string scene, JsonObject data)
    {
        // Kept as they were shown: the player may reach another island, where coins are worth more, before the film.
        List<Prize> prizes = PrizesFor(player);
        player.State<AdState>().Lottery = prizes;
        data["extra"] = new JsonArray([.. prizes.Select(prize => new JsonObject { ["reward"] = prize.ToJson() })]);
        return ZALT_ERR.Init;
    }

    public ZALT_ERR Pay(AdClaim claim)
    {
        int index = Dice.PickIndex(Tables.Rows<Row>("AdLottery"), row => row.Weight);
        List<Prize> shown = claim.Player.State<AdState>().Lottery;
        claim.Prizes.Clear();
        claim.Prizes.Add((index < shown.Count ? shown : PrizesFor(claim.Player))[index]);
        claim.Data["lotteryID"] = index + 1;
        return ZALT_ERR.Init;
    }

    private List<Prize> PrizesFor(Player player) => [.. Tables.Rows<Row>("AdLottery").Select(row => Rewards.Sized(player, row.Key, row.Amount))];

    private sealed record Row(string Key, long Amount, int Weight);
}
