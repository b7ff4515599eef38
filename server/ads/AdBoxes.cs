namespace Tidewarden.Server;

/// <summary>The shop's two boxes that a film opens: a few times a day, with a wait in between.</summary>
internal sealed class AdBoxes : Feature, IAdScene
{
    public IEnumerable<string> AdScenes => Tables.Rows<Row>("AdBoxes").Select(row => row.Box).Distinct();

    /// <summary>The client asks about both boxes at once, and the other one may still have room.</summary>
    public bool AnswersWithoutRoom => true;

    public ZALT_ERR Ask(Player player, string scene, JsonObject data)
    {
        data["extra"] = new JsonObject { ["giftBoxInfo"] = new JsonArray([.. AdScenes.Select(box => Describe(player, box))]) };
        return ZALT_ERR.Init;
    }

    public ZALT_ERR Pay(AdClaim claim)
    {
        var opened = claim.Player.State<Opened>();
        if (opened.ReadyAt.GetValueOrDefault(claim.Scene) > Clock.Now) return ZALT_ERR.EVideoadRewardLimit;
        Row[] rows = RowsOf(claim.Scene);
        claim.Prizes.Clear();
        claim.Prizes.AddRange(rows.Select(row => Rewards.Sized(claim.Player, row.Key, row.Amount)));
        opened.ReadyAt[claim.Scene] = Clock.Now + rows[0].Wait;
        claim.Data["giftBoxInfo"] = new JsonArray(Describe(claim.Player, claim.Scene));
        return ZALT_ERR.Init;
    }

    private Row[] RowsOf(string box) => [.. Tables.Rows<Row>("AdBoxes").Where(row => row.Box == box)];

    private JsonObject Describe(Player player, string box)
    {
        var scenes = Get<AdScenes>();
        int left = scenes.Find(player, box) is { } row ? Math.Max(0, row.Rewards - scenes.DayOf(player, box).Rewarded) : 0;

        // One that is used up waits for the next day as well, and its countdown says so.
        long readyAt = player.State<Opened>().ReadyAt.GetValueOrDefault(box);
        if (left == 0) readyAt = Math.Max(readyAt, Clock.StartOfDay(Clock.Today + 1));
        return new JsonObject
        {
            ["giftBoxID"] = box, ["giftBoxRewardNum"] = left, ["giftBoxCDTime"] = Math.Max(0, readyAt - Clock.Now),
            ["giftBoxRewardList"] = Prize.ToJson(RowsOf(box).Select(prize => Rewards.Sized(player, prize.Key, prize.Amount))),
        };
    }

    private sealed record Row(string Box, string Key, long Amount, int Wait);

    [Saved("adBoxes")]
    private sealed class Opened
    {
        public Dictionary<string, long> ReadyAt { get; } = [];
    }
}
