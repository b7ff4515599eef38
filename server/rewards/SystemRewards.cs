namespace Tidewarden.Server;

/// <summary>A gift from the game itself. Every login offers it until the player has claimed it.</summary>
internal sealed class SystemRewards : Feature, ILoginPart
{
    private const int DaysAway = 3;

    /// <summary>Adds to what waits, in one entry for each kind: the windows show only a few.</summary>
    public static void Offer(Player player, IEnumerable<Prize> prizes)
    {
        var gift = player.State<Gift>();
        gift.Prizes = [.. Prize.Merge(gift.Prizes.Concat(prizes))];
    }

    public void AddToLogin(SignIn signIn, JsonObject reply)
    {
        Player player = signIn.Player;
        var gift = player.State<Gift>();
        if (signIn.WasAway(DaysAway))
            Offer(player, Tables.Rows<Row>("SystemReward").Select(row => Rewards.Sized(player, row.Key, row.Amount)));
        if (gift.Prizes.Count > 0)
            reply["system_reward"] = new JsonObject { ["reward"] = Prize.ToJson(gift.Prizes), ["words"] = "" }; // the client greets with its own
    }

    [Path("reward/action/")]
    public Reply Claim(Player player)
    {
        var gift = player.State<Gift>();
        if (gift.Prizes.Count == 0) return Refuse(ZALT_ERR.EHasReward);
        Granted granted = Rewards.Grant(player, gift.Prizes);
        gift.Prizes.Clear();
        return Ok(granted.ToJson());
    }

    private sealed record Row(string Key, long Amount);

    [Saved("systemReward")]
    private sealed class Gift
    {
        public List<Prize> Prizes { get; set; } = [];
    }
}
