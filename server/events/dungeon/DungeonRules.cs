namespace Tidewarden.Server;

/// <summary>The tables DungeonRules, DungeonMonsters and DungeonPrizes, which say what their numbers mean.</summary>
internal sealed class DungeonRules() : RuleTable("DungeonRules")
{
    public int BattleSeconds => Rule("battleHours") * 3600;
    public int ShellsADay => Rule();
    public int SummonsADay => Rule();
    public int SummonCost => Rule();
    public int ShotPause => Rule();
    public int WeakSeconds => Rule();
    public int PerfectsForRage => Rule();
    public int RageSeconds => Rule();
    public int Grace => Rule();
    public int LessonHp => Rule();
    public int LessonShots => Rule();
    public int LeastDamage => Rule();
    public int HelperPercent => Rule();
    public int MostPercent => Rule();
    public int FinisherTimes => Rule();
    public int RewardDays => Rule();
    public int RewardsKept => Rule();
    public int FrameVictories => Rule();
    public int MissPercent => Rule();
    public int PerfectPercent => Rule();
    public int ShellPauseMin => Rule();
    public int ShellPauseMax => Rule();
    public int ComeWait() => Between("come");
    public int AtOnce => Rule();
    public int LaterMin => Rule();
    public int LaterMax => Rule();
    public int CallsADay => Rule();
    public int OwnShells() => Between("ownShells");
    public int ListSeconds => Rule("listHours") * 3600;

    private IReadOnlyList<PrizeRow> Prizes => Tables.Rows<PrizeRow>("DungeonPrizes");

    /// <summary>How often a monster of so much health has turned weak.</summary>
    public int Weakenings(int hp, int totalHp) =>
        (hp * 100L <= (long)totalHp * Rule("weakFirst") ? 1 : 0) + (hp * 100L <= (long)totalHp * Rule("weakSecond") ? 1 : 0);

    public MonsterRow MonsterOf(int island) => Tables.Rows<MonsterRow>("DungeonMonsters").Last(row => row.From <= island);

    /// <summary>For each rank that has its own, the first first.</summary>
    public IEnumerable<Prize[]> PrizesByRank(Player player) => Prizes.Select(row => PrizesOf(player, row));

    public Prize[] PrizesOf(Player player, int rank) => PrizesOf(player, Prizes[Math.Min(rank, Prizes.Count) - 1]);

    private Prize[] PrizesOf(Player player, PrizeRow row) => Rewards.Sized(player, row.Prizes, row.Amounts);

    private sealed record PrizeRow(int Rank, string[] Prizes, long[] Amounts);
}

/// <param name="Shells">What a made-up helper brings along.</param>
internal sealed record MonsterRow(int From, int Hp, int Shells);
