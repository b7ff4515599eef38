namespace Tidewarden.Server;

/// <summary>The tables SlingshotRules, ChimeGifts and CharmExchanges, which say what their numbers mean.</summary>
internal sealed class SlingshotRules() : RuleTable("SlingshotRules")
{
    public int RefillSeconds => Rule("refillMinutes") * 60;
    public int LoadedPercent => Rule();
    public int MostByGuest => Rule();
    public int OpeningBalls => Rule();
    public int LessonShots => Rule();
    public double FindPercent => Get<DayOfPlay>().FindPercent(Rule("findsADay"));
    public int BallsAFind => Rule();
    public int RewardLimit => Rule();
    public int DoubledLimit => Rule();
    public int RecallSeconds => Rule("recallHours") * 3600;
    public int MessagesKept => Rule();
    public int MostByFriends => Rule();
    public int LeastLeft => Rule();
    public int LookInPercent => Rule();
    public int LookInWait() => Between("lookIn");
    public int WillingPercent => Rule();
    public int RarityPercent => Rule();

    public IReadOnlyList<ChimeGiftRow> Gifts => Tables.Rows<ChimeGiftRow>("ChimeGifts");

    /// <summary>In the order in which the client numbers them.</summary>
    public IReadOnlyList<CharmExchangeRow> Exchanges => Tables.Rows<CharmExchangeRow>("CharmExchanges");
}

/// <param name="SuperWeight">How often the super gift holds it.</param>
internal sealed record ChimeGiftRow(string Prize, int Least, int Most, int Weight, int SuperWeight);

/// <param name="Charms">Their kinds joined by "_", as the client asks for it. One of each is used up.</param>
/// <param name="DoubledPrice">In gems, for having everything twice; 0 where that cannot be had.</param>
internal sealed record CharmExchangeRow(string Charms, string[] Prizes, long[] Amounts, int DoubledPrice)
{
    public int[] Kinds => [.. Charms.Split('_').Select(int.Parse)];
}
