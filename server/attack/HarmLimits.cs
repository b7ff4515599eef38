namespace Tidewarden.Server;

/// <summary>Who may be attacked or raided at all, and how much a player has to bear in a day and in one absence.</summary>
internal sealed class HarmLimits : Feature, ILoginPart, IListener<Harmed>, IListener<Attacked>, IListener<PlayerArrived>, IListener<PresenceChanged>
{
    // Long enough for a game to finish loading, or to open its socket again.
    private const int SecondsUntilAway = 300;

    private const string AttacksSuffered = "suffered:attack", RaidsSuffered = "suffered:raid";

    private readonly Dictionary<int, long> _lastSeen = [];

    private AttackRules Rules => Get<AttackRules>();

    public bool IsAtRisk(int island) => island >= Rules.FirstIslandAtRisk;

    /// <summary>The other players who are at risk, nearest to the player's island first.</summary>
    public IEnumerable<PlayerCard> Around(Player player)
    {
        int first = Rules.FirstIslandAtRisk;
        return Players.Cards.Where(card => card.Uid != player.Uid && !card.IsNovice && card.IslandId >= first).ToArray()
            .OrderBy(card => Math.Abs(card.IslandId - player.Island.Id));
    }

    /// <summary>As <see cref="Around"/>, with only a few of the real players: it takes a record to tell whether one may be harmed.</summary>
    public IEnumerable<PlayerCard> Strangers(Player player)
    {
        PlayerCard[] around = [.. Around(player)];
        HashSet<int> real =
        [
            .. around.Where(card => !card.IsMadeUp).OrderBy(card => (Math.Abs(card.IslandId - player.Island.Id), Dice.Between(0, int.MaxValue - 1)))
                .Take(Rules.Neighbours / 2).Select(card => card.Uid),
        ];
        return around.Where(card => card.IsMadeUp || real.Contains(card.Uid));
    }

    public bool MayAttack(Player victim) => MayHarm(victim, isRaid: false) && Incidents.StandingSlots(victim).Length > 0;

    public bool MayRaid(Player victim) => MayHarm(victim, isRaid: true);

    public long MostToTakeFrom(Player victim) => victim.IsMadeUp ? victim.Money : victim.Money * Rules.MostOfPursePercent / 100;

    /// <summary>Until the player comes back, nothing more can happen to them.</summary>
    public bool HasHadEnough(Player player) =>
        player.State<Suffered>() is var borne && HasHadEnoughAttacks(player, borne) && borne.RaidsAway >= Rules.RaidsWhileAway;

    public void AddToLogin(SignIn signIn, JsonObject reply) => EndAbsence(signIn.Player);

    public void On(PlayerArrived news) => _lastSeen[news.Player.Uid] = Clock.Now;

    public void On(PresenceChanged news)
    {
        _lastSeen[news.Uid] = Clock.Now;
        if (news.IsOnline) EndAbsence(Players.Get(news.Uid));
    }

    public void On(Harmed news)
    {
        if (news.Victim.IsMadeUp) return;
        var borne = news.Victim.State<Suffered>();
        int away = Pushes.IsOnline(news.Victim.Uid) ? 0 : 1;
        if (news.IsRaid) borne.RaidsAway += away;
        else borne.AttacksAway += away;
        news.Victim.Claims.TryToday(news.IsRaid ? RaidsSuffered : AttacksSuffered, Clock, int.MaxValue);
    }

    public void On(Attacked news)
    {
        Player victim = news.Shot.Victim;
        if (!victim.IsMadeUp && !Pushes.IsOnline(victim.Uid) && news.Shot.Outcome != ShotOutcome.Blocked) victim.State<Suffered>().HitsAway++;
    }

    private static void EndAbsence(Player player)
    {
        var borne = player.State<Suffered>();
        borne.AttacksAway = borne.HitsAway = borne.RaidsAway = 0;
    }

    /// <summary>On the first islands one building is all that an absence may cost.</summary>
    private bool HasHadEnoughAttacks(Player player, Suffered borne) =>
        borne.AttacksAway >= Rules.AttacksWhileAway || player.Island.Id < Rules.SparedUntilIsland && borne.HitsAway > 0;

    private bool MayHarm(Player victim, bool isRaid)
    {
        if (victim.IsNovice || !IsAtRisk(victim.Island.Id)) return false;
        if (victim.IsMadeUp) return true;

        // A running game that cannot be told would go on showing what is no longer there.
        if (!Pushes.IsOnline(victim.Uid) && Clock.Now - _lastSeen.GetValueOrDefault(victim.Uid) < SecondsUntilAway) return false;
        var borne = victim.State<Suffered>();
        return isRaid
            ? victim.Claims.CountToday(RaidsSuffered, Clock) < Rules.RaidsADay && borne.RaidsAway < Rules.RaidsWhileAway
            : victim.Claims.CountToday(AttacksSuffered, Clock) < Rules.AttacksADay && !HasHadEnoughAttacks(victim, borne);
    }

    [Saved("suffered")]
    private sealed class Suffered
    {
        public int AttacksAway { get; set; }

        /// <summary>Those of them that no shield took.</summary>
        public int HitsAway { get; set; }
        public int RaidsAway { get; set; }
    }
}
