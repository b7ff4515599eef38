using System.Globalization;

namespace Tidewarden.Server;

/// <summary>The functions that a player opens one by one, and the guides that the player has seen.</summary>
internal sealed class Unlocks : Feature, ILoginPart, IListener<PlayerCreated>
{
    private const int GuideBits = 64;

    private IList<FunctionUnlockConfig> Rows => Tables.Get<FunctionUnlockConfigAry>(ConfigKeys.FunctionUnlockConfig).Ary;

    /// <summary>A function that has no row is always open.</summary>
    public bool IsOpen(Player player, string id) => Row(id) is not { } row || (player.State<UnlockState>().Functions & BitOf(row)) != 0;

    public void AddToLogin(SignIn signIn, JsonObject reply)
    {
        var state = signIn.Player.State<UnlockState>();
        reply["bit2"] = state.Functions;
        reply["guideMark"] = state.Guides;
    }

    public void On(PlayerCreated news)
    {
        foreach (StartRow start in Tables.Rows<StartRow>("StartUnlocks"))
        {
            if (Row(start.Id) is { } row) news.Player.State<UnlockState>().Functions |= BitOf(row);
        }
    }

    [Path("funcUnlock/set")]
    public Reply Unlock(Player player, Form form)
    {
        if (Row(form.Text("id")) is not { } row) return Refuse(ZALT_ERR.EFuncUnlockActionNotFound);
        if (IsOpen(player, row.Id)) return Refuse(ZALT_ERR.EFuncUnlockHadUnlock);
        if (player.Stars < row.Star) return Refuse(ZALT_ERR.EFuncUnlockStarNotEnough);
        if (row.Star < 1 && player.Island.Id < row.PlanetId) return Refuse(ZALT_ERR.EFuncUnlockPlanetNotEnough);
        if (row is { Id: "bet", Star: < 1, Extra: not "" } && player.Energy < int.Parse(row.Extra, CultureInfo.InvariantCulture))
            return Refuse(ZALT_ERR.EZhuanpanTiliNotEnough);

        // Here alone the client adds what it is sent, so these are gains, not totals.
        var gains = new JsonObject();
        foreach (GiftRow gift in Tables.Rows<GiftRow>("UnlockGifts").Where(gift => gift.Id == row.Id))
            gains[gift.Key] = Rewards.Add(player, gift.Key, gift.Amount);
        Reply reply = Ok().Beside("unlockMsg", gains);
        Open(player, row, reply.Body);
        return reply;
    }

    [Path("guideMark/set")]
    public static Reply MarkGuide(Player player, Form form)
    {
        int guide = form.Int("pos");
        if (guide is < 1 or > GuideBits) return Refuse(ZALT_ERR.EGuideMarkUpdateMark);
        player.State<UnlockState>().Guides |= 1L << (guide - 1);
        return Ok();
    }

    [Command("guides-seen", "marks guides as finished: their numbers, or all")]
    public static void MarkGuides(Player player, string guides)
    {
        foreach (string word in guides.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            player.State<UnlockState>().Guides |= word == "all" ? -1L
                : int.TryParse(word, out int guide) && guide is >= 1 and <= GuideBits ? 1L << (guide - 1)
                : throw new ControlException($"There is no guide {word}.");
        }
    }

    [Command("unlock", "opens a function whatever its condition: its id, or all")]
    public void UnlockNow(Player player, string id)
    {
        if (id != "all" && Row(id) == null) throw new ControlException($"There is no function \"{id}\" to unlock.");
        foreach (FunctionUnlockConfig row in Rows.Where(row => (id == "all" || row.Id == id) && !IsOpen(player, row.Id)))
            Open(player, row, []);
    }

    [Command("lock", "closes a function again")]
    public void Lock(Player player, string id) =>
        player.State<UnlockState>().Functions &= ~BitOf(Row(id) ?? throw new ControlException($"There is no function \"{id}\" to lock."));

    private static int BitOf(FunctionUnlockConfig row) => 1 << ((int)row.Index - 1);

    private FunctionUnlockConfig? Row(string id) => Rows.LastOrDefault(row => row.Id == id);

    private void Open(Player player, FunctionUnlockConfig row, JsonObject reply)
    {
        player.State<UnlockState>().Functions |= BitOf(row);
        Raise(new FunctionUnlocked(player, row.Id, reply));
    }

    private sealed record StartRow(string Id);

    private sealed record GiftRow(string Id, string Key, long Amount);

    [Saved("unlocks")]
    private sealed class UnlockState
    {
        public int Functions { get; set; }
        public long Guides { get; set; }
    }
}

/// <summary>Raised when a function has opened. Its feature may add to the reply.</summary>
internal sealed record FunctionUnlocked(Player Player, string Id, JsonObject Reply);
