namespace Tidewarden.Server;

/// <summary>The unions' championship: in one run the stars that their members build, in the next their spins.</summary>
internal sealed class UnionCups : Feature, IActivity, IListener<Spun>, IListener<LevelBuilt>, IListener<ActivityEnded>
{
    public const string Id = "unionStarComp";

    /// <summary>The variant of a run; the client's "sid".</summary>
    private const int Stars = 0, Spins = 1;

    public IEnumerable<string> ActivityIds => [Id];

    private ActivityCalendar Calendar => Get<ActivityCalendar>();
    private Unions Unions => Get<Unions>();
    private IReadOnlyList<CupPrize> Prizes => Tables.Rows<CupPrize>("UnionCupPrizes");

    public void On(Spun news)
    {
        Score(news.Player, Spins, news.Multiple);

        // Whoever has no stars left to build brings as many as a mate does, by spinning.
        if (news.Player.IsMadeUp || !Get<Islands>().IsAtTheEnd(news.Player)) return;
        double chance = Get<DayOfPlay>().FindPercent(Get<UnionRules>().CupStarsADay);
        Score(news.Player, Stars, Dice.Times(chance * news.Multiple));
    }

    /// <summary>A repair only brings a star back.</summary>
    public void On(LevelBuilt news)
    {
        if (!news.WasRepair) Score(news.Player, Stars, 1);
    }

    /// <summary>Fixes the result, before anybody changes unions.</summary>
    public void On(ActivityEnded news)
    {
        if (news.Run.Id != Id) return;
        foreach (Union union in Unions.All()) EffortOf(union, news.Run);
        foreach (Player player in Players.NotMadeUp)
        {
            if (PrizeFor(player, news.Run) is not { } prize) continue;
            Deeds.At(news.Run.End + ActivityRow.Seconds(Calendar.Row(Id).After), new CupIsGone(player.Uid, news.Run.Number, prize.Place));
        }
    }

    /// <summary>What has not been collected until then waits as a gift.</summary>
    [Due]
    public void Do(CupIsGone deed)
    {
        if (Players.Find(deed.Uid) is { } player && TryTake(player, deed.Run))
            SystemRewards.Offer(player, PrizesOf(player, Prizes.First(row => row.Place == deed.Place)));
    }

    [Path("unionStarComp/check")]
    public Reply Check(Player player)
    {
        if (Run is not { } run) return Ok(new { expireTime = -1 });
        JsonObject Describe(CupPrize row) => new() { ["id"] = row.Place, ["rewardList"] = Prize.ToJson(PrizesOf(player, row)) };
        return Ok(new JsonObject
        {
            ["maxRewardRank"] = Prizes.Count,
            ["cfgReward"] = new JsonArray([.. Prizes.Select(Describe)]),
            ["expireTime"] = run.End - Clock.Now,
            ["unionRank"] = Unions.Of(player) is { } union ? RankOf(union, run) : 0,
            ["isReward"] = player.State<CupClaims>().Run == run.Number ? 1 : 0,
        });
    }

    [Path("unionStarComp/unionRank")]
    public Reply Board(Player player)
    {
        if (Run is not { } run) return Ok(new { rankList = Array.Empty<int>() });
        return Ok(new
        {
            rankList = Ranked(run).Select(row => new
            {
                familyID = row.Union.Id,
                familyName = row.Union.Name,
                familyIcon = row.Union.Flag,
                familyLevel = Get<UnionRules>().LevelOf(row.Union),
                addStar = row.Sum,
            }),
        });
    }

    [Path("unionStarComp/memberRank")]
    public Reply Members(Player player)
    {
        if (Run is not { } run || Unions.Of(player) is not { } union) return Ok(new { members = Array.Empty<int>() });
        CrewEffort effort = EffortOf(union, run);
        List<JsonObject> members = [];
        foreach (UnionMember member in union.Members)
        {
            Player mate = Players.Get(member.Uid);
            long stars = effort.Shares.GetValueOrDefault(member.Uid);
            members.Add(mate.Card().Profile(Clock.Now).With(new
            {
                position = (int)member.Position,
                today = member.Today(Clock),
                week = member.ThisWeek(Clock),
                joinTime = member.JoinedAt,
                online = Get<Presence>().IsOnline(mate) ? 1 : 0,
                lasttime = Get<Presence>().LastSeen(mate),
                addStar = stars,
                isJoinComp = stars > 0 ? 1 : 0,
            }));
        }

        return Ok(new JsonObject { ["members"] = new JsonArray([.. members]) });
    }

    [Path("unionStarComp/reward")]
    public Reply Claim(Player player)
    {
        if (Run is not { } run || run.End > Clock.Now) return Refuse(ZALT_ERR.ERewardCondition);
        if (PrizeFor(player, run) is not { } prize) return Refuse(ZALT_ERR.ERewardCondition);
        if (!TryTake(player, run.Number)) return Refuse(ZALT_ERR.EHasReward);
        return Ok(new { reward = Rewards.Grant(player, PrizesOf(player, prize)).ToJson() });
    }

    [Command("union-cup", "adds so many points by the player for their union in the championship")]
    public string Add(Player player, long points)
    {
        if (Calendar.Current(Id) is not { } run || Unions.Of(player) is not { } union)
            throw new ControlException("There is no championship, or no union.");
        EffortOf(union, run).Add(player.Uid, points);
        return $"{EffortOf(union, run).Sum} points, rank {RankOf(union, run)}";
    }

    /// <summary>The one that is on, and after it the one whose rewards can still be collected.</summary>
    private ActivityRun? Run => Calendar.Listed(Id);

    private void Score(Player player, int variant, int points)
    {
        if (player.IsMadeUp || Calendar.RunFor(player, Id) is not { } run || run.Sid != variant || Unions.Of(player) is not { } union) return;
        EffortOf(union, run).Add(player.Uid, points);
    }

    private CrewEffort EffortOf(Union union, ActivityRun run) =>
        Get<CrewEfforts>().Of(union, run, run.Sid == Spins ? Get<UnionRules>().CupSpinsADay : Get<UnionRules>().CupStarsADay);

    private List<(Union Union, long Sum)> Ranked(ActivityRun run) =>
        [.. Unions.All().Select(union => (Union: union, EffortOf(union, run).Sum)).OrderByDescending(row => row.Sum).ThenBy(row => row.Union.Id)];

    /// <summary>From 1.</summary>
    private int RankOf(Union union, ActivityRun run) => Ranked(run).FindIndex(row => row.Union.Id == union.Id) + 1;

    /// <summary>For whoever has brought something to the union that they are in.</summary>
    private CupPrize? PrizeFor(Player player, ActivityRun run)
    {
        if (Unions.Of(player) is not { } union || EffortOf(union, run).Shares.GetValueOrDefault(player.Uid) <= 0) return null;
        int place = RankOf(union, run);
        return Prizes.FirstOrDefault(row => row.Place == place);
    }

    private static bool TryTake(Player player, int run)
    {
        var claims = player.State<CupClaims>();
        if (claims.Run == run) return false;
        claims.Run = run;
        return true;
    }

    private IEnumerable<Prize> PrizesOf(Player player, CupPrize row) => Rewards.Sized(player, row.Prizes, row.Amounts);

    [Saved("cupIsGone")]
    internal sealed record CupIsGone(int Uid, int Run, int Place);

    private sealed record CupPrize(int Place, string[] Prizes, long[] Amounts);

    [Saved("unionCupClaims")]
    private sealed class CupClaims
    {
        /// <summary>The run whose reward was collected last.</summary>
        public int Run { get; set; }
    }
}
