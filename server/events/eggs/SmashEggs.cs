namespace Tidewarden.Server;

/// <summary>
/// Hammers from the wheel open a game: twenty levels of four eggs. One egg of most levels hides the clown, who takes all that was won unless
/// the player pays him off, or has left before.
/// </summary>
internal sealed class SmashEggs : RunEvent<EggState>, IAdScene, IListener<Spun>
{
    private const string Name = "guess", Scene = "guessRevive", ReviveProduct = "guessReviveGood";
    private const int Eggs = 4;

    /// <summary>In the order in which the client numbers them.</summary>
    private static readonly string[] Currencies = [Prop.Diamond, Prop.Energy, Prop.Money];

    public IEnumerable<string> AdScenes => [Scene];

    protected override string Id => Name;

    private RuleRow Rules => Tables.Rows<RuleRow>("EggRules")[0];

    private IReadOnlyList<LevelRow> Levels => Tables.Rows<LevelRow>("EggLevels");

    /// <summary>Every other run wears the skin.</summary>
    public override bool List(Player player, ActivityRun run, JsonObject entry)
    {
        if (run.Number % 2 == 0) entry["skinName"] = "skin_guess";
        if (StateOf(player) is { Hammers: > 0 }) entry["hasData"] = 1;
        return true;
    }

    /// <summary>By the client's rule, whose bar would jump back otherwise.</summary>
    public void On(Spun news)
    {
        int source = Array.IndexOf(Rules.Sources, news.Type);
        if (news.Player.IsMadeUp || news.Player.IsNovice || source < 0) return;
        if (StateOf(news.Player) is { Status: EggStatus.Collecting } state)
            Collect(state, Rules.Hammers[source] * news.Multiple);
    }

    public bool IsOpen(Player player, string scene) => StateOf(player) is not null;

    public ZALT_ERR Pay(AdClaim claim)
    {
        if (StateOf(claim.Player) is not { } state) return ZALT_ERR.EActionOffOnline;
        if (state.Status != EggStatus.Clown) return ZALT_ERR.EParamVerify;
        Revive(state);
        return ZALT_ERR.Init;
    }

    /// <summary>The basket that the film would have won back.</summary>
    public IReadOnlyList<Prize>? TakePrizesAfterEnd(Player player, string scene)
    {
        if (JustEndedOf(player, Clock.Now) is not { Status: EggStatus.Clown, Won.Count: > 0 } state) return null;
        Prize[] basket = [.. state.Won];
        state.EndGame();
        return basket;
    }

    [Path("watchGo/guess/info")]
    public Reply Info(Player player) => StateOf(player) is { } state ? Ok(Describe(player, state)) : Refuse(ZALT_ERR.EActionOffOnline);

    [Path("watchGo/guess/open")]
    public Reply Open(Player player, Form form)
    {
        if (StateOf(player) is not { } state) return Refuse(ZALT_ERR.EActionOffOnline);
        int egg = form.Int("pos");
        bool isRevived = state.Status == EggStatus.Revived;
        if ((!isRevived && state.Status != EggStatus.Ready) || egg is < 1 or > Eggs || (isRevived && egg == state.Smashed))
            return Refuse(ZALT_ERR.EParamVerify);

        LevelRow level = Levels[state.Level - 1];
        int ordered = state.Ordered;
        state.Ordered = 0;
        state.Smashed = egg;
        bool mayHideClown = !isRevived && !level.IsSafe;
        if (mayHideClown && (ordered < 0 || (ordered == 0 && Dice.Between(1, Eggs) == 1)))
        {
            state.Status = EggStatus.Clown;
            return Ok(Describe(player, state));
        }

        Prize[] prizes = Rewards.Sized(player, level.Prizes, level.Amounts);
        int won = ordered > 0 ? Math.Min(ordered, prizes.Length) - 1 : Dice.Between(0, prizes.Length - 1);
        state.Win(prizes[won]);
        if (state.Level == Levels.Count)
        {
            state.Status = EggStatus.Finished;
        }
        else
        {
            state.Status = EggStatus.Ready;
            state.Level++;
        }

        return Ok(Describe(player, state).With(new { lootRewards = Prize.ToJson(prizes), winRewardIdx = won }));
    }

    [Path("watchGo/guess/revive")]
    public Reply PayOff(Player player, Form form)
    {
        if (StateOf(player) is not { } state) return Refuse(ZALT_ERR.EActionOffOnline);
        if (state.Status != EggStatus.Clown || form.Text("pid") != ReviveProduct || form.Int("count") != 1)
            return Refuse(ZALT_ERR.EParamVerify);
        (string currency, long price) = ReviveCost(player, state);
        Spins.NoteEnergy(player);
        if (!player.TrySpend(currency, price))
        {
            return Refuse(currency switch
            {
                Prop.Energy => ZALT_ERR.EZhuanpanTiliNotEnough,
                Prop.Money => ZALT_ERR.EPayMoneyNotEnough,
                _ => ZALT_ERR.EDiamondNotEnough,
            });
        }

        Revive(state);
        return Ok(new { remainType = Array.IndexOf(Currencies, currency), remain = Currencies.ToDictionary(key => key, player.Amount) });
    }

    /// <summary>Ends the game. Whoever leaves while the clown laughs leaves everything to him.</summary>
    [Path("watchGo/guess/exit")]
    public Reply Leave(Player player)
    {
        if (StateOf(player) is not { } state) return Refuse(ZALT_ERR.EActionOffOnline);
        if (state.Status == EggStatus.Collecting || state.Smashed == 0) return Refuse(ZALT_ERR.EParamVerify);
        JsonObject reward = Rewards.Grant(player, Owed(player, state)).ToJson();
        state.EndGame();
        state.Round++;
        return Ok(Describe(player, state).With(new { reward }));
    }

    [Command("hammers", "gives so many hammers for the eggs; a client learns of them when it next asks")]
    public void GiveHammers(Player player, int count) => Collect(Running(player), count);

    [Command("next-egg", "what the next egg holds: clown, or which prize of its level from 1, the best one last")]
    public void Order(Player player, string content)
    {
        EggState state = Running(player);
        if (content == "clown") state.Ordered = -1;
        else if (int.TryParse(content, out int number) && number is >= 1 and <= Eggs) state.Ordered = number;
        else throw new ControlException("Usage: next-egg clown, next-egg 3");
    }

    [Command("egg-level", "takes a game with the eggs to this level, with what its eggs would have brought at least")]
    public void GoTo(Player player, int number)
    {
        EggState state = Running(player);
        if (number < 1 || number > Levels.Count) throw new ControlException($"There are {Levels.Count} levels.");
        state.EndGame();
        Collect(state, Rules.Target);
        foreach (LevelRow level in Levels.Take(number - 1))
            state.Win(Rewards.Sized(player, level.Prizes, level.Amounts)[0]);
        state.Level = number;
        state.Smashed = number > 1 ? 1 : 0;
    }

    /// <summary>A full set that was never used is kept.</summary>
    protected override void Begin(Player player, EggState last, EggState state)
    {
        if (last is { Status: EggStatus.Ready, Smashed: 0 }) Collect(state, last.Hammers);
    }

    protected override IEnumerable<Prize> Owed(Player player, EggState state) => state.Status == EggStatus.Clown ? [] : state.Won;

    private static void Revive(EggState state)
    {
        state.Status = EggStatus.Revived;
        state.Revives++;
    }

    private void Collect(EggState state, int count)
    {
        state.Hammers = Math.Min(state.Hammers + count, Rules.Target);
        if (state.Status == EggStatus.Collecting && state.Hammers == Rules.Target) state.Status = EggStatus.Ready;
    }

    private (string Currency, long Price) ReviveCost(Player player, EggState state)
    {
        LevelRow level = Levels[state.Level - 1];
        if (level.Revive is not { Length: > 0 } currency) return (Prop.Diamond, 0);
        long price = (long)level.Price * (100 + Rules.MoreAtEachRevive * state.Revives) / 100;
        return (currency, currency == Prop.Money ? Get<IslandTables>().Scale(price, player.Island.Id) : price);
    }

    private JsonObject Describe(Player player, EggState state)
    {
        LevelRow level = Levels[state.Level - 1];
        (string currency, long price) = ReviveCost(player, state);
        JsonObject data = Json.From(new
        {
            status = (int)state.Status,
            round = state.Round,
            tickets = state.Hammers,
            openTickets = Rules.Target,
            levels = state.Level,
            maxLevels = Levels.Count,
            curIsSpecial = level.IsGold ? 1 : 0,
            nextSpeicalLevel = (Levels.FirstOrDefault(later => later.IsGold && later.Level > state.Level) ?? level).Level,
            reviveNum = price,
            reviveType = Array.IndexOf(Currencies, currency),
            openPos = state.Smashed,
            maxReward = Rewards.Sized(player, level.Prizes, level.Amounts)[^1].ToJson(),
            eventCfg = Rules.Sources.Zip(Rules.Hammers).ToDictionary(source => source.First, source => new { tickets = source.Second }),
        }).AsObject();
        if (state.Won.Count > 0) data["totalReward"] = Prize.ToJson(state.Won);
        return data;
    }

    private sealed record RuleRow(int Target, string[] Sources, int[] Hammers, int MoreAtEachRevive);

    private sealed record LevelRow(int Level, string[] Prizes, long[] Amounts, string? Revive, int Price)
    {
        /// <summary>No clown: every egg holds a prize.</summary>
        public bool IsSafe => Prizes.Length == Eggs;

        public bool IsGold => IsSafe && Level > 1;
    }
}
