using System.Text.RegularExpressions;

namespace Tidewarden.Server;

/// <summary>What the made-up members say in their union's room while a player listens. The lines are the table UnionLines.</summary>
internal sealed partial class UnionTalk : Feature,
    IListener<RoomEntered>, IListener<LineSaid>, IListener<UnionJoined>, IListener<UnionLevelReached>, IListener<RaceFinalSailed>
{
    private const int LinesRemembered = 12;

    /// <summary>The first ones come while the player still looks at the result, and are read on the union's page.</summary>
    private const int LinesAfterFinal = 3;

    private readonly Queue<string> _saidLately = [];

    /// <summary>Dice of their own, so that a line more or less never changes a prize.</summary>
    private Dice Whim => field ??= new Dice(Game.Options.Seed);

    private UnionRules Rules => Get<UnionRules>();
    private Chat Chat => Get<Chat>();

    [GeneratedRegex(@"\b(race[ds]?|racing|row(ed|ing)|regattas?|regatas?|rennen|gerudert|carrera|la course|régate|lomba|balap(an)?|đua)\b|比赛|比賽|赛船|賽船|แข่ง",
        RegexOptions.IgnoreCase)]
    private static partial Regex Race { get; }

    /// <summary>Such words are about the race only while its victory is fresh.</summary>
    [GeneratedRegex(@"\b(won|win|victory|champions?|gewonnen|sieg|ganamos|ganado|victoria|campeon(es|as)?|gagné|victoire|menang|juara|thắng)\b|冠军|冠軍|赢|贏|ชนะ|แชมป์",
        RegexOptions.IgnoreCase)]
    private static partial Regex Victory { get; }

    public void On(RoomEntered news)
    {
        if (Get<PeopleLife>().IsStill || Get<Unions>().Of(news.Player) is not { } union || news.Room != union.Key) return;
        if (Chat.LinesOf(union.Key) is not [.., var last] || last.Time < Clock.Now - Rules.QuietSeconds)
        {
            for (int left = Rules.FirstLines; left > 0; left--) Speak(union, "talk", secondsAgo: left * Rules.TalkMin);
        }

        Deeds.Withdraw(new CrewTalks(union.Id));
        Deeds.In(Whim.Between(Rules.TalkMin, Rules.TalkMax), new CrewTalks(union.Id));
    }

    /// <summary>Several lines in a row get one answer.</summary>
    public void On(LineSaid news)
    {
        if (news.Sender.IsMadeUp || news.HasCard || news.Sender.Union is not { } own || news.Room != Union.KeyOf(own.Id)) return;
        bool hasWon = Get<Unions>().Find(own.Id)!.RaceWonAt > Clock.Now - Rules.GloryLasts, isOfRace = Race.IsMatch(news.Text);
        string topic = hasWon && (isOfRace || Victory.IsMatch(news.Text)) ? "champions" : isOfRace ? "race" : SmallTalk.TopicOfAnswerTo(news.Text);
        Deeds.Withdraw<CrewAnswers>(other => other.Union == own.Id && other.To == news.Sender.Uid);
        Deeds.In(Whim.Between(Rules.ReplyMin, Rules.ReplyMax), new CrewAnswers(own.Id, news.Sender.Uid, topic));
    }

    public void On(UnionJoined news)
    {
        if (!news.Player.IsMadeUp && news.Union.Members.Count > 1)
            Deeds.In(Whim.Between(Rules.ReplyMin, Rules.ReplyMax), new CrewAnswers(news.Union.Id, news.Player.Uid, "welcome"));
    }

    public void On(UnionLevelReached news)
    {
        if (Get<ChatSocket>().HasListeners(news.Union.Key)) Speak(news.Union, "level", $"{news.Level}");
    }

    public void On(RaceFinalSailed news)
    {
        if (Get<Unions>().Of(news.Player) is not { } union) return;
        if (news.Place == 1) union.RaceWonAt = Clock.Now;
        Deeds.Withdraw<CrewCheers>(other => other.Union == union.Id);
        for (int line = 0, after = 0; line < LinesAfterFinal; line++)
            Deeds.In(after += Whim.Between(Rules.ReplyMin, Rules.ReplyMax), new CrewCheers(union.Id, news.Player.Uid, news.Place == 1 ? "victory" : "finalist", line));
    }

    [Due]
    public void Do(CrewTalks deed)
    {
        if (Get<PeopleLife>().IsStill || Get<Unions>().Find(deed.Union) is not { } union || !Get<ChatSocket>().HasListeners(union.Key)) return;
        Deeds.In(Whim.Between(Rules.TalkMin, Rules.TalkMax), deed);
        Speak(union, "talk");
    }

    [Due]
    public void Do(CrewAnswers deed)
    {
        if (Get<Unions>().Find(deed.Union) is { } union) Speak(union, deed.Topic, Players.Get(deed.To).Name);
    }

    [Due]
    public void Do(CrewCheers deed)
    {
        if (Get<Unions>().Find(deed.Union) is { } union) Speak(union, deed.Topic, Players.Get(deed.For).Name);
    }

    /// <param name="detail">Takes the place of "{0}".</param>
    /// <param name="speaker">Null for anybody who is there.</param>
    public void Speak(Union union, string topic, string detail = "", long secondsAgo = 0, Player? speaker = null)
    {
        Player[] crew = speaker is not null ? [speaker]
            : [.. union.Members.Select(member => Players.Get(member.Uid)).Where(person => person.IsMadeUp && !person.Card().IsAway(Clock.Now))];
        if (crew.Length == 0) return;
        string[] lines = [.. Tables.Rows<LineRow>("UnionLines").Where(row => row.Topic == topic).Select(row => row.Text)];
        string[] fresh = Array.FindAll(lines, line => !_saidLately.Contains(line));
        string text = Whim.Pick(fresh.Length > 0 ? fresh : lines);
        _saidLately.Enqueue(text);
        if (_saidLately.Count > LinesRemembered) _saidLately.Dequeue();
        Chat.Say(Whim.Pick(crew), union.Key, text.Replace("{0}", detail), secondsAgo: secondsAgo);
    }

    [Saved("crewTalks")]
    internal sealed record CrewTalks(int Union);

    [Saved("crewAnswers")]
    internal sealed record CrewAnswers(int Union, int To, string Topic);

    /// <param name="Line">Tells several of them apart.</param>
    [Saved("crewCheers")]
    internal sealed record CrewCheers(int Union, int For, string Topic, int Line);

    private sealed record LineRow(string Topic, string Text);
}
