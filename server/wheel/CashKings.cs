namespace Tidewarden.Server;

/// <summary>The rich player whose head stands over the wheel as the next one to raid.</summary>
internal sealed class CashKings : Feature, IWheelPart
{
    private const int Neighbours = 12;
    private const int Candidates = 4;

    /// <summary>Null only for a player who is alone in the world.</summary>
    public Player? Of(Player player) => Players.Find(player.State<CashKingState>().Uid) ?? ChooseNext(player);

    /// <summary>Another one: among those about as far as the player, one of the richest.</summary>
    public Player? ChooseNext(Player player)
    {
        var state = player.State<CashKingState>();
        PlayerCard[] richest =
        [
            .. Players.Cards.Where(card => card.Uid != player.Uid && card.Uid != state.Uid)
                .OrderBy(card => Math.Abs(card.IslandId - player.Island.Id)).Take(Neighbours)
                .OrderByDescending(card => card.Money).Take(Candidates),
        ];
        if (richest.Length > 0) state.Uid = Dice.Pick(richest).Uid;
        return Players.Find(state.Uid);
    }

    public JsonObject Describe(Player king)
    {
        JsonObject json = king.Card().Profile(Clock.Now);
        json["money"] = king.Money;
        return json;
    }

    public void AddToWheel(Player player, JsonObject wheel)
    {
        if (Of(player) is { } king) wheel["stealTarget"] = Describe(king);
    }

    [Saved("cashKing")]
    private sealed class CashKingState
    {
        public int Uid { get; set; }
    }
}
