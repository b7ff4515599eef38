namespace Tidewarden.Server;

/// <summary>Makes up for things that the game has withdrawn, once for each type, to the players who had them.</summary>
internal sealed class Compensations : Feature
{
    /// <summary>The compensation waits for the player, unless it has been paid before.</summary>
    [Command("compensation", "the player is owed the compensation of this type")]
    public static void Owe(Player player, string type) => player.State<CompensationState>().Paid.TryAdd(type, false);

    public static bool IsPaid(Player player, string type) => player.State<CompensationState>().Paid.GetValueOrDefault(type);

    [Path("function/compensateInfo")]
    public Reply Describe(Player player, Form form) => Refusal(player, form.Text("id")) ?? Ok(Prize.ToJson(PrizesOf(player, form.Text("id"))));

    [Path("function/compensate")]
    public Reply Claim(Player player, Form form)
    {
        string type = form.Text("id");
        if (Refusal(player, type) is { } refusal) return refusal;
        player.State<CompensationState>().Paid[type] = true;
        return Ok(Rewards.Grant(player, PrizesOf(player, type)).ToJson());
    }

    private static Reply? Refusal(Player player, string type) =>
        !player.State<CompensationState>().Paid.TryGetValue(type, out bool isPaid) ? Refuse(ZALT_ERR.EParamVerify)
        : isPaid ? Refuse(ZALT_ERR.EHasReward)
        : null;

    private IEnumerable<Prize> PrizesOf(Player player, string type)
    {
        ILookup<string, Row> rows = Tables.Rows<Row>("Compensations").ToLookup(row => row.Type);
        return rows[rows.Contains(type) ? type : "any"].Select(row => Rewards.Sized(player, row.Key, row.Amount));
    }

    private sealed record Row(string Type, string Key, long Amount);

    [Saved("compensations")]
    private sealed class CompensationState
    {
        /// <summary>By the types that the player is or was owed.</summary>
        public Dictionary<string, bool> Paid { get; } = [];
    }
}
