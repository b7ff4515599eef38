using System.Globalization;
using System.Text.RegularExpressions;

namespace Tidewarden.Server;

/// <summary>What the made-up players say: in the world room while somebody listens, and to their friends. The lines are the table ChatLines.</summary>
internal sealed partial class SmallTalk : Feature,
    IListener<RoomEntered>, IListener<LineSaid>, IListener<LineWhispered>, IListener<IslandReached>, IListener<Attacked>, IListener<Raided>
{
    private const int LinesRemembered = 60;

    private readonly Queue<string> _saidLately = [];

    /// <summary>The latest thing that one of them did and has not told yet.</summary>
    private (int Uid, string Topic, string Detail, long Time)? _story;

    /// <summary>Dice of their own, so that a line more or less never changes a prize.</summary>
    private Dice Whim => field ??= new Dice(Game.Options.Seed);

    private Chat Chat => Get<Chat>();
    private ChatRules Rules => Get<ChatRules>();

    [GeneratedRegex(@"\b(thanks?|thx|ty|cheers|danke|merci|gracias|obrigad[oa]|terima kasih|cảm ơn)\b|谢|謝|ขอบคุณ", RegexOptions.IgnoreCase)]
    private static partial Regex Thanks { get; }

    [GeneratedRegex(@"\b(hi|hello|hey|ahoy|morning|evening|hallo|halo|hola|salut|bonjour|olá|ciao|chào)\b|你好|สวัสดี", RegexOptions.IgnoreCase)]
    private static partial Regex Greeting { get; }

    public static string TopicOfAnswerTo(string text) =>
        Thanks.IsMatch(text) ? "thanks" : text.AsSpan().ContainsAny('?', '？') ? "question" : Greeting.IsMatch(text) ? "greeting" : "remark";

    public void On(RoomEntered news)
    {
        if (news.Room != Chat.World || Get<PeopleLife>().IsStill) return;
        if (Chat.LinesOf(Chat.World) is not [.., var last] || last.Time < Clock.Now - Rules.QuietSeconds) Fill(Rules.FirstLines);
        if (Deeds.Waiting<WorldTalk>().Count == 0) Deeds.In(Whim.Between(Rules.AnswerMin, Rules.AnswerMax), new WorldTalk());
        Deeds.Withdraw(new FriendWritesFirst(news.Player.Uid));
        Deeds.In(Whim.Between(Rules.WriteFirstMin, Rules.WriteFirstMax), new FriendWritesFirst(news.Player.Uid));
    }

    public void On(LineSaid news)
    {
        if (news.Room == Chat.World && !news.Sender.IsMadeUp) AnswerSoon(0, news.Sender, news.Text);
    }

    public void On(LineWhispered news)
    {
        if (news.Receiver.IsMadeUp && !news.Sender.IsMadeUp) AnswerSoon(news.Receiver.Uid, news.Sender, news.Text);
    }

    public void On(IslandReached news) => Remember(news.Player, "island", news.Player.Island.Id.ToString(CultureInfo.InvariantCulture));

    public void On(Attacked news)
    {
        if (news.Shot.Outcome == ShotOutcome.Blocked) Remember(news.Shot.Victim, "shielded", news.Shot.Attacker.Name);
        else Remember(news.Shot.Attacker, "attack", news.Shot.Victim.Name);
    }

    public void On(Raided news)
    {
        if (news.Dig.Gain > 0) Remember(news.Dig.Raider, "raid", news.Dig.Gain.ToString("N0", CultureInfo.InvariantCulture));
    }

    [Due]
    public void Do(WorldTalk deed)
    {
        if (Get<PeopleLife>().IsStill || !Get<ChatSocket>().HasListeners(Chat.World)) return;
        Deeds.In(Whim.Between(Rules.TalkMin, Rules.TalkMax), deed);
        if (_story is var (uid, topic, detail, time) && time > Clock.Now - Rules.QuietSeconds && Whim.Percent(Rules.DeedPercent))
        {
            _story = null;
            Speak(Players.Get(uid), topic, detail);
        }
        else if (Somebody() is { } person)
        {
            Speak(person, "talk");
        }
    }

    [Due]
    public void Do(Answer deed)
    {
        Player player = Players.Get(deed.To);
        if (deed.Uid != 0) Write(Players.Get(deed.Uid), player, deed.Topic);
        else if (Somebody() is { } person) Speak(person, deed.Topic, player.Name);
    }

    [Due]
    public void Do(FriendWritesFirst deed)
    {
        if (!Get<ChatSocket>().IsOnline(deed.To)) return;
        Deeds.In(Whim.Between(Rules.WriteFirstMin, Rules.WriteFirstMax), deed);
        Player player = Players.Get(deed.To);
        if (FriendOf(player) is { } friend && player.Claims.TryToday("friendWritesFirst", Clock, Rules.WriteFirstADay)) Write(friend, player, "opener");
    }

    /// <summary>For control commands: a made-up friend of the player, or else any made-up player.</summary>
    public Player SomebodyFor(Player player) => FriendOf(player) ?? Somebody() ?? throw new ControlException("There is nobody about.");

    [Command("say", "a made-up player says this in the world chat")]
    public string Say(string rest)
    {
        Player person = Somebody() ?? throw new ControlException("There is nobody about.");
        Chat.Say(person, Chat.World, rest);
        return person.Name;
    }

    [Command("say-card", "a made-up player posts a card in the world chat, with this JSON as its append")]
    public void SayCard(string append) =>
        Chat.Say(Somebody() ?? throw new ControlException("There is nobody about."), Chat.World, "A card", JsonNode.Parse(append)!.AsObject());

    [Command("whisper", "the player's first made-up friend writes this to them")]
    public string Whisper(Player player, string rest)
    {
        Player friend = Get<Friendships>().Of(player).Select(Players.Get).FirstOrDefault(friend => friend.IsMadeUp)
            ?? throw new ControlException("The player has no made-up friend: try befriend 1.");
        Chat.Whisper(friend, player, rest);
        return friend.Name;
    }

    [Command("small-talk", "made-up players have just said so many lines in the world chat")]
    public void Fill(int lines)
    {
        for (int left = lines - 1; left >= 0 && Somebody() is { } person; left--) Speak(person, "talk", secondsAgo: left * Rules.TalkMin);
    }

    private void Remember(Player person, string topic, string detail)
    {
        // A new island is rarer news than any shot.
        if (person.IsMadeUp && (_story is not { Topic: "island" } told || told.Time < Clock.Now - Rules.QuietSeconds)) _story = (person.Uid, topic, detail, Clock.Now);
    }

    /// <summary>Several lines in a row get one answer, to the last of them, at the time that the first had set.</summary>
    private void AnswerSoon(int uid, Player player, string text)
    {
        bool IsSame(Answer other) => other.Uid == uid && other.To == player.Uid;
        long time = Deeds.Waiting<Answer>().Where(waiting => IsSame(waiting.Deed)).Select(waiting => waiting.DueAt)
            .FirstOrDefault(Clock.Now + Whim.Between(Rules.AnswerMin, Rules.AnswerMax));
        Deeds.Withdraw<Answer>(IsSame);
        Deeds.At(Math.Max(time, Players.Find(uid)?.AwayUntil ?? 0), new Answer(uid, player.Uid, TopicOfAnswerTo(text)));
    }

    private Player? Somebody() => Get<PeopleLife>().Present() is { Length: > 0 } people ? Players.Get(Whim.Pick(people)) : null;

    private Player? FriendOf(Player player) =>
        Get<PeopleLife>().Present().Intersect(Get<Friendships>().Of(player)).ToArray() is { Length: > 0 } friends ? Players.Get(Whim.Pick(friends)) : null;

    private void Speak(Player person, string topic, string detail = "", long secondsAgo = 0)
    {
        if (!Get<ChatManners>().IsSilenced(person)) Chat.Say(person, Chat.World, LineOf(person, topic, detail), secondsAgo: secondsAgo);
    }

    private void Write(Player person, Player player, string topic)
    {
        if (!Get<Friendships>().Are(person, player)) return;
        Get<Presence>().Visit(person);
        Chat.Whisper(person, player, LineOf(person, topic, player.Name));
    }

    private string LineOf(Player person, string topic, string detail)
    {
        LineRow[] all = [.. Tables.Rows<LineRow>("ChatLines").Where(row => row.Topic == topic)];
        LineRow[] own = Array.FindAll(all, row => row.Countries.Contains(person.Country) && !_saidLately.Contains(row.Text));
        LineRow[] fitting = own.Length > 0 && Whim.Percent(Rules.OwnLanguagePercent) ? own : Array.FindAll(all, row => row.Countries.Length == 0);
        LineRow[] fresh = Array.FindAll(fitting, row => !_saidLately.Contains(row.Text));
        string text = Whim.Pick(fresh.Length > 0 ? fresh : fitting).Text;
        _saidLately.Enqueue(text);
        if (_saidLately.Count > LinesRemembered) _saidLately.Dequeue();
        return text.Replace("{0}", detail);
    }

    [Saved("worldTalk")]
    internal sealed record WorldTalk;

    /// <param name="Uid">The friend who answers; 0 for anybody, in the world room.</param>
    [Saved("chatAnswer")]
    internal sealed record Answer(int Uid, int To, string Topic);

    [Saved("friendWritesFirst")]
    internal sealed record FriendWritesFirst(int To);

    private sealed record LineRow(string Topic, string[] Countries, string Text);
}
