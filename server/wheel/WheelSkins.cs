namespace Tidewarden.Server;

/// <summary>The looks of the wheel: who owns which, who wears which, and their sale for stamps.</summary>
internal sealed class WheelSkins : Feature, IActivity, IPrizeKind
{
    public const string Body = "wheelBodySkin", Stamp = "skinStamp";

    /// <summary>A kind that is no longer offered. Whoever still has skins of it is compensated.</summary>
    private const string Button = "wheelButtonSkin";

    private const string Id = "skin";
    private const int DressedPercent = 60;

    /// <summary>From this island on, made-up players may wear a skin.</summary>
    private const int FirstIsland = 6;

    public IEnumerable<string> ActivityIds => [Id];

    public string PrizeKey => Body;

    private IReadOnlyList<SkinManageConfig> Rows => Tables.Get<SkinManageConfigAry>(ConfigKeys.SkinConfig).Ary;

    /// <summary>0 is the wheel's own look.</summary>
    public static int WornBy(Player player) => player.State<SkinState>().Worn;

    public static bool IsOwnedBy(Player player, int skin) => player.State<SkinState>().Owned.Contains(skin);

    /// <summary>There is nothing left to buy for stamps.</summary>
    public bool HasAll(Player player) => Rows.All(skin => IsOwnedBy(player, skin.Id));

    public bool List(Player player, ActivityRun run, JsonObject entry)
    {
        entry["wear"] = Json.From(new[] { new { type = Body, id = WornBy(player) } });
        return true;
    }

    /// <summary>A skin that the player has already is replaced by stamps, half as many as it costs.</summary>
    public Prize Give(Player player, Prize prize)
    {
        if (Find(Body, prize.SubKey) is not { } skin) throw new ArgumentException($"There is no skin {prize.SubKey}.");
        return player.State<SkinState>().Owned.Add(skin.Id) ? prize : prize with { Inner = [new Prize(Stamp, skin.Price / 2)] };
    }

    [Path("skin/list")]
    public Reply Describe(Player player)
    {
        var state = player.State<SkinState>();
        JsonArray kinds = [Json.From(new { type = Body, group = state.Owned.Select(id => new { id }) })];
        if (state.Buttons > 0)
        {
            kinds.Add(Json.From(new
            {
                type = Button, isCompensate = Compensations.IsPaid(player, Button) ? 1 : 0,
                group = Enumerable.Range(1, state.Buttons).Select(id => new { id }),
            }));
        }

        return Ok(new JsonObject
        {
            ["skinStamp"] = player.Amount(Stamp),
            ["boxConfig"] = new JsonObject { ["reward"] = Prize.ToJson([new Prize(Stamp, Get<StampBoxes>().Stamps)]) },
            ["skin"] = new JsonObject { ["list"] = kinds },
        });
    }

    [Path("skin/wear")]
    public Reply Wear(Player player, Form form)
    {
        var state = player.State<SkinState>();
        int skin = form.Int("id", -1);
        if (form.Text("type") != Body || (skin != 0 && !state.Owned.Contains(skin)))
            return Refuse(ZALT_ERR.ESkinUpdateFail);
        state.Worn = skin;
        return Ok(new { });
    }

    [Path("skin/exchange")]
    public Reply Buy(Player player, Form form)
    {
        if (Get<ActivityCalendar>().RunFor(player, Id) is null) return Refuse(ZALT_ERR.EActionOffOnline);
        if (Find(form.Text("type"), form.Int("id")) is not { Price: > 0 } skin) return Refuse(ZALT_ERR.ESkinEmptyCfg);
        var state = player.State<SkinState>();
        if (state.Owned.Contains(skin.Id)) return Refuse(ZALT_ERR.ESkinHave);
        if (!player.TrySpend(Stamp, skin.Price))
            return Refuse(ZALT_ERR.ESkinStampEnough).Beside("data", new JsonObject { [Stamp] = player.Amount(Stamp) });
        JsonObject reward = Rewards.Grant(player, new Prize(Body, 1, skin.Id)).ToJson();
        if (form.Int("isWear") == 1) state.Worn = skin.Id;
        return Ok(new JsonObject { [Stamp] = player.Amount(Stamp), ["reward"] = reward });
    }

    [Seed("wheelSkins")]
    public void Dress(Player player, Dice dice)
    {
        if (!player.IsMadeUp || player.Island.Id < FirstIsland || !dice.Percent(DressedPercent)) return;
        var state = player.State<SkinState>();
        state.Worn = dice.Pick([.. Rows]).Id;
        state.Owned.Add(state.Worn);
    }

    [Command("skin", "the player owns this skin of the wheel, and wears it; 0 is the wheel's own look. A client learns of it at its next login")]
    public void Put(Player player, int skin)
    {
        if (skin != 0 && Find(Body, skin) is null) throw new ControlException($"There is no skin {skin}.");
        var state = player.State<SkinState>();
        state.Worn = skin;
        if (skin != 0) state.Owned.Add(skin);
    }

    [Command("button-skins", "the player still has so many skins of the spin button, which the game has withdrawn, and is owed their compensation")]
    public static void LeaveButtons(Player player, int count)
    {
        player.State<SkinState>().Buttons = count;
        Compensations.Owe(player, Button);
    }

    private SkinManageConfig? Find(string type, int id) => Rows.FirstOrDefault(row => row.Type == type && row.Id == id);

    [Saved("wheelSkins")]
    private sealed class SkinState
    {
        public SortedSet<int> Owned { get; } = [];
        public int Worn { get; set; }
        public int Buttons { get; set; }
    }
}

/// <summary>Boxes of stamps are opened as they are given.</summary>
internal sealed class StampBoxes : Feature, IPrizeKind
{
    public string PrizeKey => "skinStampBox";

    /// <summary>How many stamps each box holds.</summary>
    public int Stamps => 6;

    public IEnumerable<Prize> Split(Prize prize) => [new Prize(WheelSkins.Stamp, prize.Amount * Stamps)];

    public Prize Give(Player player, Prize prize) => prize;
}
