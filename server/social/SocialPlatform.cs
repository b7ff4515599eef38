using System.Text;

namespace Tidewarden.Server;

/// <summary>Stands in for the social platform and its messenger. It has no sessions: it knows a caller by the account's token.</summary>
internal sealed class SocialPlatform : Feature, IWebFeature
{
    private const int MostAddressed = 50, MostInvited = 100, LongestSubject = 60;

    private bool _failsNext;

    public string WebRoot => SocialPaths.Root;

    private SocialCircles Circles => Get<SocialCircles>();

    public WebPage? Answer(WebCall call)
    {
        Func<Player, Form, object>? action = call.Path switch
        {
            SocialPaths.People => People,
            SocialPaths.Preview => Preview,
            SocialPaths.Picture => Picture,
            SocialPaths.Request => Request,
            SocialPaths.Post => (caller, form) => Carry(caller, form, SentKind.Post),
            SocialPaths.Message => (caller, form) => Carry(caller, form, SentKind.Message),
            SocialPaths.Delete => Delete,
            SocialPaths.Group => (caller, form) => Get<SocialGroups>().Answer(caller, form) ?? Error(SocialPaths.Stranger),
            _ => null,
        };
        if (action is null) return null;

        Player? player = Get<Accounts>().OwnerOfSocialToken(call.Fields.Text("access_token"));
        object answer;
        if (_failsNext) answer = Error(SocialPaths.Unavailable);
        else if (player is null) answer = Error(SocialPaths.SignedOut);
        else answer = action(player, call.Fields);
        _failsNext = false;
        return new WebPage(Encoding.UTF8.GetString(Json.Bytes(answer)), "application/json");
    }

    [Command("social-fail", "the social platform fails its next call")]
    public void FailNext() => _failsNext = true;

    private static object Error(string reason) => new { error = reason };

    private static object Listed(Person person) => new { id = person.Id, name = person.Name, head = person.Head };

    private static bool WantsNonUsers(Form form) => form.Text("filters").Split(',').Contains(SocialPaths.NonUsers);

    private static object Delete(Player caller, Form form)
    {
        int id = form.Int("id");
        List<Sent> all = caller.State<SocialCircle>().Sent;
        return new { deleted = all.RemoveAll(sent => sent.Id == id && sent.Kind is SentKind.Request or SentKind.Invitation) };
    }

    /// <summary>The query of a link to the game's share page; null for any other link.</summary>
    private static Form? QueryOf(Form form)
    {
        if (!Uri.TryCreate(form.Text("link"), UriKind.Absolute, out Uri? link)) return null;
        if (!link.AbsolutePath.EndsWith(SharePages.Show, StringComparison.Ordinal)) return null;
        Form query = Form.Decode(Encoding.UTF8.GetBytes(link.Query.TrimStart('?')));
        return query.Text("type").Length is > 0 and <= LongestSubject ? query : null;
    }

    /// <summary>The people whom the form's "to" names; null when one of them is not among those known.</summary>
    private static Person[]? Addressed(Form form, IEnumerable<Person> known)
    {
        string[] ids = [.. form.Text("to").Split(',', StringSplitOptions.RemoveEmptyEntries).Distinct()];
        Person[] found = [.. known.Where(person => ids.Contains(person.Id))];
        return found.Length == ids.Length ? found : null;
    }

    private IEnumerable<Person> Friends(Player caller) =>
        Circles.FriendsOf(caller).Select(card => new Person(Get<Friendships>().PlatformIdOf(card.Uid, caller), card.Name, card.Head));

    private IEnumerable<Person> Reachable(Player caller, Form form)
    {
        IEnumerable<Person> friends = WantsNonUsers(form) ? [] : Friends(caller);
        return friends.Concat(Circles.AcquaintancesOf(caller).Select(person => new Person(person.Id, person.Name, person.Head)));
    }

    private object People(Player caller, Form form)
    {
        if (!form.Has("to")) return new { people = Reachable(caller, form).Select(Listed).ToArray() };
        if (Addressed(form, Reachable(caller, form)) is not { Length: > 0 } people) return Error(SocialPaths.Stranger);
        return new { people = people.Select(Listed).ToArray() };
    }

    private object Request(Player caller, Form form)
    {
        bool isInvitation = WantsNonUsers(form);
        int most = isInvitation ? MostInvited : MostAddressed;
        if (Addressed(form, Reachable(caller, form)) is not { Length: > 0 } people || people.Length > most) return Error(SocialPaths.Stranger);
        string subject = string.Concat(form.Text("data").Split('|')[^1].Take(LongestSubject));
        Sent sent = Circles.Keep(caller, isInvitation ? SentKind.Invitation : SentKind.Request, subject, [.. people.Select(person => person.Id)]);
        return new { id = sent.Id };
    }

    /// <summary>With an empty "to" it lists all friends on whose boards the post could go.</summary>
    private object Preview(Player caller, Form form)
    {
        if (QueryOf(form) is not { } query) return Error(SocialPaths.BadLink);
        Person[]? people = form.Find("to") is "" ? [.. Friends(caller)] : Addressed(form, Friends(caller));
        if (people is null) return Error(SocialPaths.Stranger);
        (string title, string text) = Get<SharePages>().WordsOf(query);
        return new { title, text, people = people.Select(Listed).ToArray() };
    }

    private object Carry(Player caller, Form form, SentKind kind)
    {
        if (QueryOf(form) is not { } query) return Error(SocialPaths.BadLink);
        if (Addressed(form, Friends(caller)) is not { Length: <= 1 } people) return Error(SocialPaths.Stranger);
        (string title, string text) = Get<SharePages>().WordsOf(query);
        Sent sent = Circles.Keep(caller, kind, query.Text("type"), [.. people.Select(person => person.Id)], query.Text("img"));
        return new { id = sent.Id, title, text };
    }

    /// <summary>The picture's key on the content host. The letter before a friend's number may be left out.</summary>
    private object Picture(Player caller, Form form)
    {
        string id = form.Text("id");
        IEnumerable<Person> known = Reachable(caller, form).Append(new Person($"p{caller.Uid}", caller.Name, caller.Head));
        Person? shown = known.FirstOrDefault(person => person.Id == id || person.Id == $"p{id}");
        if (shown is null) return Error(SocialPaths.Stranger);
        return new { picture = $"Portrait.{(shown.Head - 1) % MadeUpPeople.Heads + 1}" };
    }

    private sealed record Person(string Id, string Name, int Head);
}
