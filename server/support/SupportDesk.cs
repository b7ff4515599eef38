using System.Text.RegularExpressions;

namespace Tidewarden.Server;

/// <summary>
/// The customer service. Nobody sits at this desk: it keeps each player's conversation and answers from a table of keywords, saying so.
/// It also keeps the e-mail address that a player leaves, and never uses it.
/// </summary>
internal sealed class SupportDesk : Feature, ILoginPart
{
    public const int LongestMessage = 500, MessagesKept = 60;

    private const int FromPlayer = 0, FromService = 1;
    private const int SoonestAnswer = 60, LatestAnswer = 120;
    private const int LongestAddress = 254, MostTopics = 20;
    private const string Disclaimer = "Automatic answer: ";

    private static readonly Regex Address = new(@"^[a-zA-Z0-9_-]+(\.\w+)*@(\w+\.)+\w{2,5}$", RegexOptions.NonBacktracking);

    public void AddToLogin(SignIn signIn, JsonObject reply) => reply["bindEmail"] = signIn.Player.State<SupportState>().Email;

    [Path("feedback/get/")]
    public static Reply List(Player player, Form form) => Ok(Enumerable.Reverse(player.State<SupportState>().Messages).Take(form.Int("limit"))
        .Select(message => new { id = message.Id, type = message.From, content = message.Text, fbType = 0 }).ToArray());

    [Path("feedback/submit/")]
    public Reply Submit(Player player, Form form)
    {
        string text = form.Text("content").Trim();
        if (text == "") return Refuse(ZALT_ERR.EFeedbackContentEmpty);
        if (text.Length > LongestMessage) return Refuse(ZALT_ERR.EFeedbackContentOverLen);

        // What is written before the answer comes is answered with it.
        if (Unanswered(player).Length == 0) Deeds.In(Dice.Between(SoonestAnswer, LatestAnswer), new AnswerDue(player.Uid));
        Add(player, FromPlayer, text);
        return Ok();
    }

    [Path("feedback/selectTopic")]
    public static Reply SelectTopic(Player player, Form form)
    {
        int topic = form.Int("topic");
        if (topic is < 1 or > MostTopics) return Refuse(ZALT_ERR.EParamVerify);
        player.State<SupportState>().Topics.Add(topic);
        return Ok();
    }

    [Path("email/report")]
    public static Reply LeaveAddress(Player player, Form form)
    {
        string address = form.Text("email").Trim();
        if (address.Length > LongestAddress || !Address.IsMatch(address)) return Refuse(ZALT_ERR.EParamValidity);
        player.State<SupportState>().Email = address;
        return Ok();
    }

    [Due]
    public void Do(AnswerDue deed) => Answer(Players.Get(deed.Uid));

    [Command("support-answer", "the customer service answers now, whether or not the player has written")]
    public void Answer(Player player)
    {
        Deeds.Withdraw(new AnswerDue(player.Uid));
        string[] words = Regex.Split(string.Join(' ', Unanswered(player)), @"\W+");
        int Hits(Row row) => words.Count(word => row.Keywords?.Any(keyword => word.StartsWith(keyword, StringComparison.OrdinalIgnoreCase)) == true);

        // The first row has no keywords, and wins where no other has a hit.
        Add(player, FromService, Disclaimer + Tables.Rows<Row>("SupportAnswers").MaxBy(Hits)!.Text);
        Pushes.Send(player.Uid, new { msgType = "Feedback" });
    }

    private static string[] Unanswered(Player player) =>
        [.. Enumerable.Reverse(player.State<SupportState>().Messages).TakeWhile(message => message.From == FromPlayer).Select(message => message.Text)];

    private static void Add(Player player, int from, string text)
    {
        List<Message> messages = player.State<SupportState>().Messages;
        messages.Add(new Message((messages.LastOrDefault()?.Id ?? 0) + 1, from, text));
        if (messages.Count > MessagesKept) messages.RemoveAt(0);
    }

    [Saved("supportAnswers")]
    internal sealed record AnswerDue(int Uid);

    private sealed record Row(string[]? Keywords, string Text);

    private sealed record Message(int Id, int From, string Text);

    [Saved("support")]
    private sealed class SupportState
    {
        /// <summary>The oldest first.</summary>
        public List<Message> Messages { get; } = [];

        /// <summary>The suggested questions that the player has looked at.</summary>
        public SortedSet<int> Topics { get; } = [];

        public string Email { get; set; } = "";
    }
}
