namespace Tidewarden.Server;

/// <summary>Takes diamonds and gives back more: twice in a run, and once more for every payment.</summary>
internal sealed class DiamondMaker : Feature, IActivity, IListener<Purchased>
{
    private const string Id = "diamondMaker";
    private const int FreeMakes = 2, MakesAPayment = 1, TickerLines = 12;

    public IEnumerable<string> ActivityIds => [Id];

    private ActivityCalendar Calendar => Get<ActivityCalendar>();

    private IReadOnlyList<MakeRow> Makes => Tables.Rows<MakeRow>("DiamondMakes");

    public bool List(Player player, ActivityRun run, JsonObject entry)
    {
        entry.With(new { makeTimes = StateOf(player).Made, optCfg = new { freeTimes = FreeMakes, onePayAddTimes = MakesAPayment } });
        entry["cfg"] = new JsonObject(Makes.Select((make, index) =>
            KeyValuePair.Create($"{index + 1}", (JsonNode?)Json.From(new { diamond = make.Price, min = make.Least, max = make.Most }))));
        return true;
    }

    public void On(Purchased news)
    {
        if (news.Product.Currency is null && Calendar.RunFor(news.Player, Id) is not null)
            StateOf(news.Player).Payments++;
    }

    [Path("action/detail/", "id", Id)]
    public Reply Describe(Player player)
    {
        if (Calendar.RunFor(player, Id) is null) return Refuse(ZALT_ERR.EActionOffOnline);
        MakerState state = StateOf(player);
        return Ok(new JsonObject { ["remainTimes"] = LeftOf(state), ["makeTimes"] = state.Made, ["list"] = Ticker() });
    }

    [Path("action/reward/", "id", Id)]
    public Reply Make(Player player)
    {
        if (Calendar.RunFor(player, Id) is null) return Refuse(ZALT_ERR.EActionOffOnline);
        MakerState state = StateOf(player);
        if (LeftOf(state) < 1) return Refuse(ZALT_ERR.EDimaondMakerOverLimit);
        MakeRow make = Makes[state.Made];
        if (!player.TrySpend(Prop.Diamond, make.Price)) return Refuse(ZALT_ERR.EDiamondNotEnough);
        int result = state.Ordered > 0 ? state.Ordered : Dice.Between(make.Least, make.Most);
        state.Made++;
        state.Ordered = 0;
        return Ok(Rewards.Grant(player, new Prize(Prop.Diamond, result)).ToJson());
    }

    [Command("next-make", "the next make of the gem maker brings so many")]
    public void Order(Player player, int diamonds) => StateOf(player).Ordered = diamonds;

    private int LeftOf(MakerState state) => Math.Min(FreeMakes + state.Payments * MakesAPayment, Makes.Count) - state.Made;

    private JsonArray Ticker()
    {
        PlayerCard[] people = [.. Players.Cards.Where(card => card.IsMadeUp && !card.IsAway(Clock.Now))];
        if (people is []) return [];
        return Json.From(Enumerable.Range(0, TickerLines).Select(_ =>
        {
            MakeRow make = Dice.Pick(Makes);
            return new { name = Dice.Pick(people).Name, num = Dice.Between(make.Least, make.Most) };
        })).AsArray();
    }

    private MakerState StateOf(Player player) => Calendar.StateOf<MakerState>(player, Id);

    private sealed record MakeRow(int Price, int Least, int Most);

    [Saved("diamondMaker")]
    private sealed class MakerState : RunState
    {
        public int Made { get; set; }
        public int Payments { get; set; }

        /// <summary>What the next make has to bring; 0 leaves it to chance.</summary>
        public int Ordered { get; set; }
    }
}
