namespace Tidewarden.Server;

/// <summary>
/// The player's crew during its event: friends who have joined and have built a little take a post each. One whom the player has confirmed
/// adds to what the player wins, and says so in the reply's "buff", whose value the totals already hold.
/// </summary>
internal sealed class Recruits : Feature, IActivity,
    IListener<LevelBuilt>, IListener<Spun>, IListener<Attacked>, IListener<Raided>, IListener<FriendReturned>
{
    private const string Id = "recruitment";
    private const int StarsToServe = 5, IdleDays = 2, RoundTo = 100;

    private enum Post { Majordomo = 1, Bodyguard, Accountant, Foreman }

    /// <summary>The numbers go to the client.</summary>
    private enum Status { Empty, Waiting, Working, Escaped }

    public IEnumerable<string> ActivityIds => [Id];

    private IReadOnlyList<PostRow> Posts => Tables.Rows<PostRow>("Recruits");

    public bool IsRecruit(Player player, int friend) => CrewOf(player)?.Members.ContainsValue(friend) == true;

    [Path("action/detail/", "id", Id)]
    public Reply Show(Player player)
    {
        Crew crew = CrewOf(player) ?? new Crew();
        return Ok(Posts.Select(post => new
        {
            type = post.Type,
            fUid = crew.Members.GetValueOrDefault(post.Type),
            status = (int)StatusOf(crew, post.Type),
            value = post.Percent,
        }).ToArray()).Beside("activeStar", StarsToServe);
    }

    [Path("recruitment/sure")]
    public Reply Confirm(Player player, Form form)
    {
        if (PostOf(player, form) is not var (crew, type)) return Refuse(ZALT_ERR.ERecruitmentUnActiveFrdNotFound);
        return crew.Confirmed.Add(type) ? Ok() : Refuse(ZALT_ERR.ERecruitmentSureStautsNotActive);
    }

    [Path("recruitment/unActive")]
    public Reply Dismiss(Player player, Form form)
    {
        if (PostOf(player, form) is not var (crew, type)) return Refuse(ZALT_ERR.ERecruitmentUnActiveFrdNotFound);
        crew.Dismissed.Add(crew.Members[type]);
        crew.Free(type);
        return Ok();
    }

    public void On(LevelBuilt news)
    {
        Player builder = news.Player;
        if (builder.IsMadeUp) Enlist(builder);
        else if (!news.WasRepair) Help(builder, Post.Foreman, news.Price, news.Reply);
    }

    public void On(Spun news)
    {
        if (news.Player.IsMadeUp || news.Type != Prop.Money) return;
        ZhuanPanShowItem sector = Get<Spins>().SectorsOf(news.Player)[(int)news.Data["rewardId"]! - 1];
        Help(news.Player, Post.Majordomo, (long)sector.Value * news.Multiple, news.Data);
    }

    public void On(Attacked news) => Help(news.Shot.Attacker, Post.Bodyguard, news.Shot.Gain, news.Shot.Reply);

    public void On(Raided news) => Help(news.Dig.Raider, Post.Accountant, news.Dig.Gain, news.Dig.Reply);

    public void On(FriendReturned news)
    {
        if (CrewOf(news.Caller) is not { } crew || !crew.Members.ContainsValue(news.Friend.Uid)) return;
        int type = crew.Members.First(member => member.Value == news.Friend.Uid).Key;
        if (!crew.Confirmed.Contains(type)) return; // the client would take them for confirmed
        Tell(news.Caller, news.Friend, type, isBack: true);
    }

    [Command("recruit", "so many acquaintances join, build and take a post now")]
    public void RecruitNow(Player player, int count = 1)
    {
        foreach (Player friend in Get<Joinings>().JoinNow(player, count))
        {
            while (friend.Stars < StarsToServe) Get<Joinings>().Build(new Joinings.Builds(friend.Uid));
        }
    }

    [Command("recruit-escapes", "the player's recruits have not been seen for days")]
    public void LetEscape(Player player)
    {
        foreach (int uid in CrewOf(player)?.Members.Values ?? Enumerable.Empty<int>())
        {
            Player friend = Players.Get(uid);
            friend.SignedInAt = Clock.Now - (IdleDays + 1) * ServerClock.SecondsADay;
            friend.AwayUntil = Clock.Now + SocialCircles.ForGood;
        }
    }

    /// <summary>Null while the player cannot take part. Whose friendship has ended leaves the crew.</summary>
    private Crew? CrewOf(Player player)
    {
        if (player.IsMadeUp || Get<ActivityCalendar>().RunFor(player, Id) is not { } run) return null;
        Crew crew = player.State<RecruitState>(run.Number).Crew;
        foreach ((int type, _) in crew.Members.Where(member => !Get<Friendships>().Are(player, member.Value)).ToArray()) crew.Free(type);
        return crew;
    }

    private (Crew Crew, int Type)? PostOf(Player player, Form form)
    {
        int uid = form.Int("fUid");
        if (uid <= 0 || CrewOf(player) is not { } crew || !crew.Members.ContainsValue(uid)) return null;
        return (crew, crew.Members.First(member => member.Value == uid).Key);
    }

    private Status StatusOf(Crew crew, int type)
    {
        if (!crew.Members.TryGetValue(type, out int uid)) return Status.Empty;
        if (!crew.Confirmed.Contains(type)) return Status.Waiting;
        long idleFor = Clock.Now - Get<Presence>().LastSeen(Players.Get(uid));
        return idleFor > IdleDays * ServerClock.SecondsADay ? Status.Escaped : Status.Working;
    }

    /// <summary>Whoever has invited this friend since the event began gets a recruit, if a post is free.</summary>
    private void Enlist(Player friend)
    {
        if (friend.Stars < StarsToServe || Get<ActivityCalendar>().Current(Id) is not { } run || friend.CreatedAt < run.Start) return;
        foreach (int uid in friend.Friends.Where(other => other.Value.Sources.Contains(FriendSource.Invitation)).Select(other => other.Key))
        {
            Player inviter = Players.Get(uid);
            if (CrewOf(inviter) is not { } crew || crew.Members.ContainsValue(friend.Uid) || crew.Dismissed.Contains(friend.Uid)) continue;
            if (Posts.FirstOrDefault(post => !crew.Members.ContainsKey(post.Type)) is not { } post) continue;
            crew.Members[post.Type] = friend.Uid;
            Tell(inviter, friend, post.Type, isBack: false);
            Get<Mailbox>().Post(inviter, new Letter(LetterKind.Recruitment) { From = friend.Uid });
        }
    }

    private void Tell(Player player, Player friend, int type, bool isBack) => Pushes.Send(player.Uid, friend.Card().Profile(Clock.Now).With(new
    {
        msgType = "recruitment", fUid = friend.Uid, type, isBack = isBack ? 1 : 0, fbpic = $"head/{friend.Head}",
    }));

    private void Help(Player player, Post post, long coins, JsonObject reply)
    {
        if (coins <= 0 || CrewOf(player) is not { } crew || StatusOf(crew, (int)post) != Status.Working) return;
        long share = coins * Posts.First(row => row.Type == (int)post).Percent / 100;
        long value = Rewards.Add(player, Prop.Money, share - share % RoundTo);
        if (value > 0) reply["buff"] = new JsonObject { ["type"] = (int)post, ["value"] = value };
    }

    private sealed record PostRow(int Type, int Percent);

    private sealed class Crew
    {
        /// <summary>The friends' uids, by post.</summary>
        public SortedDictionary<int, int> Members { get; init; } = [];

        /// <summary>The posts whose friends the player has confirmed.</summary>
        public SortedSet<int> Confirmed { get; init; } = [];

        /// <summary>They do not come a second time.</summary>
        public SortedSet<int> Dismissed { get; init; } = [];

        public void Free(int post)
        {
            Members.Remove(post);
            Confirmed.Remove(post);
        }
    }

    [Saved("recruits")]
    private sealed class RecruitState : RunState
    {
        public Crew Crew { get; set; } = new();
    }
}
