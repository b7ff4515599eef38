using System.Security.Cryptography;
using System.Text;

namespace Tidewarden.Server;

/// <summary>What inviting pays: a little for each invitation that the platform has carried, and a step for each friend who joins.</summary>
internal sealed class Invitations : Feature, IActivity, ILoginPart, IListener<FriendJoined>
{
    private const string Id = "invite", TaskCenter = "mission";
    private const string ByRequest = "group", ByMessenger = "moment";
    private const int StepsAPage = 5;
    private const int Empty = 0, Claimable = 1, Taken = 2;

    public IEnumerable<string> ActivityIds => [Id, TaskCenter];

    public void AddToLogin(SignIn signIn, JsonObject reply) => reply["inviteNum"] = Counters(signIn.Player);

    [Path("userinvite/sendReward")]
    public Reply ClaimSent(Player player, Form form)
    {
        string way = form.Text("inviteType");
        string sign = Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(form.Text("type") + Game.Options.InviteSignWord)));
        if (form.Text("sign") != sign) return Refuse(ZALT_ERR.EInviteActionSign);
        if (way is not (ByRequest or ByMessenger)) return Refuse(ZALT_ERR.EParamVerify);
        if (!Get<SocialCircles>().TryRedeem(player, sent => way == ByRequest ? sent.Kind == SentKind.Invitation : IsInvitingMessage(sent)))
            return Refuse(ZALT_ERR.ERewardHasBeen);
        if (!player.Claims.TryToday(ClaimOf(way), Clock, RowsOf(way).First().Times))
            return Refuse(ZALT_ERR.EInviteActionOverLimitOrFinished).Beside(Counters(player));
        return Ok(Rewards.Grant(player, PrizesOf(player, way)).ToJson()).Beside(Counters(player));
    }

    [Path("action/detail/", "id", Id)]
    public Reply Steps(Player player) => Ok().Beside(Page(player));

    [Path("action/reward/", "id", Id)]
    public Reply ClaimStep(Player player, Form form)
    {
        var state = player.State<InviteState>();
        int step = form.Int("step"), place = state.Page * StepsAPage + step - 1;
        if (form.Int("page", -1) != state.Page || step is < 1 or > StepsAPage)
            return Refuse(ZALT_ERR.EInviteActionRewardParam);
        if (place >= state.Joined.Count) return Refuse(ZALT_ERR.EInviteFriendEmpty);
        if (!state.TakenSteps.Add(step)) return Refuse(ZALT_ERR.EInviteActionRewardFinished);

        Get<Mailbox>().Withdraw(player, letter => letter.Kind == LetterKind.InviteActionReward && letter.From == state.Joined[place]);
        Reply reply = Ok(Rewards.Grant(player, PrizesOf(player, $"step{step}")).ToJson());
        if (state.TakenSteps.Count < StepsAPage) return reply;
        state.Page++;
        state.TakenSteps.Clear();
        return reply.Beside("list", Page(player));
    }

    public void On(FriendJoined news)
    {
        Player inviter = news.Inviter;
        int uid = news.Friend.Uid;
        List<int> joined = inviter.State<InviteState>().Joined;
        joined.Add(uid);
        if (joined.Count <= Get<ChatRules>().InvitationsPaid)
            Get<Mailbox>().Post(inviter, new Letter(LetterKind.InviteReward) { From = uid, Prizes = PrizesOf(inviter, "joined") });
        Get<Mailbox>().Post(inviter, new Letter(LetterKind.InviteActionReward) { From = uid });
    }

    private static bool IsInvitingMessage(Sent sent) => sent.Kind == SentKind.Message && Joinings.IsInvitingLink(sent);

    private static string ClaimOf(string way) => $"invite:{way}";

    private IEnumerable<Row> RowsOf(string deed) => Tables.Rows<Row>("InviteRewards").Where(row => row.For == deed);

    private Prize[] PrizesOf(Player player, string deed) => [.. RowsOf(deed).Select(row => Rewards.Sized(player, row.Key, row.Amount))];

    private JsonObject Counters(Player player) => new JsonObject().With(new
    {
        group = player.Claims.CountToday(ClaimOf(ByRequest), Clock), groupLimit = RowsOf(ByRequest).First().Times,
        moment = player.Claims.CountToday(ClaimOf(ByMessenger), Clock), momentLimit = RowsOf(ByMessenger).First().Times,
        reward = new { groupReward = Prize.ToJson(PrizesOf(player, ByRequest)), momentReward = Prize.ToJson(PrizesOf(player, ByMessenger)) },
    });

    private JsonObject Page(Player player)
    {
        var state = player.State<InviteState>();
        return new JsonObject().With(new { page = state.Page, data = Enumerable.Range(1, StepsAPage).Select(Describe).ToArray() });

        object Describe(int step)
        {
            int uid = state.Joined.ElementAtOrDefault(state.Page * StepsAPage + step - 1);
            int status = uid == 0 ? Empty
                : state.TakenSteps.Contains(step) ? Taken
                : Claimable;
            return new { reward = Prize.ToJson(PrizesOf(player, $"step{step}")), info = new { uid = uid == 0 ? "" : $"{uid}", status } };
        }
    }

    private sealed record Row(string For, string Key, long Amount, int Times);

    [Saved("invitations")]
    private sealed class InviteState
    {
        /// <summary>Uids, in the order in which they came.</summary>
        public List<int> Joined { get; } = [];

        public int Page { get; set; }

        /// <summary>Of this page.</summary>
        public SortedSet<int> TakenSteps { get; } = [];
    }
}
