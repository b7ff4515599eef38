using System.Globalization;

namespace Tidewarden.Server;

/// <summary>
/// The slingshot event: snowballs, visits and shots. <see cref="Chimes"/> has the wind chimes, <see cref="Charms"/> what they bring.
/// </summary>
internal sealed class Slingshots : Feature, IActivity, IListener<Spun>
{
    public const string Id = "slingshot", Ball = "snowBall", Stick = "magicBottle", Lesson = "slingshotLesson";

    private const string TimeFormat = "yyyy-MM-dd HH:mm";

    /// <summary>The client's red dots, as the bits of "hasMsg".</summary>
    private const int GiftNews = 2, CanExchange = 4, SwapNews = 8;

    public IEnumerable<string> ActivityIds => [Id];

    private SlingshotRules Rules => Get<SlingshotRules>();
    private ActivityCalendar Calendar => Get<ActivityCalendar>();
    private Chimes Chimes => Get<Chimes>();
    private Charms Charms => Get<Charms>();

    /// <summary>The player still has guided shots to play. Nobody else can shoot at the chime.</summary>
    public static bool IsBeginner(Player player) => player.State<SlingshotState>().LessonLeft > 0;

    /// <summary>Made-up players are in wherever there is a run.</summary>
    public bool TakesPart(Player player) => (player.IsMadeUp ? Calendar.Current(Id) : Calendar.RunFor(player, Id)) is not null;

    public void On(Spun news)
    {
        if (!TakesPart(news.Player) || news.Player.IsMadeUp) return;
        int finds = Dice.Times(Rules.FindPercent * news.Multiple);
        if (finds > 0) Rewards.Push(news.Player, new Prize(Ball, finds * Rules.BallsAFind));
    }

    [Path("action/detail/", "id", Id)]
    public Reply Detail(Player player, Form form)
    {
        if (Calendar.Current(Id) is not { } run) return Refuse(ZALT_ERR.ESlingshotNotRun);
        int target = form.Int("target");
        return target == 0 || target == player.Uid ? Ok(Own(player, run)) : Visit(player, target);
    }

    [Path("slingshot/quitFriend/")]
    public Reply Quit(Player player)
    {
        Leave(player);
        return Ok();
    }

    [Path("slingshot/shot/")]
    public Reply Shoot(Player player, Form form)
    {
        if (!TakesPart(player)) return Refuse(ZALT_ERR.ESlingshotNotRun);
        if (Players.Find(form.Int("target")) is not { } owner || !MayVisit(player, owner))
            return Refuse(ZALT_ERR.ESlingshotIsNotFriend);
        int target = form.Int("boxId");
        if (target is not (Chimes.Nothing or Chimes.Dragon or (>= 1 and <= Chime.Size)))
            return Refuse(ZALT_ERR.EParamVerify);
        ZALT_ERR refusal = Chimes.Check(player, owner, target);
        if (refusal != ZALT_ERR.Init) return Refuse(refusal);
        if (!player.TrySpend(Ball, 1)) return Refuse(ZALT_ERR.ESlingshotShotNoBall);

        JsonObject data = [];
        IReadOnlyDictionary<int, Prize> gifts = Chimes.Strike(player, owner, target);
        var won = gifts.ToDictionary(gift => $"{gift.Key}", gift => (JsonNode?)Prize.ToJson(Rewards.Grant(player, gift.Value).Prizes));
        foreach (string key in gifts.Values.Select(prize => prize.Key).Where(Rewards.IsCounted))
            data[key] = player.Amount(key);
        if (target == Chimes.Dragon) data["boomReward"] = new JsonObject(won);
        else if (won.Values.FirstOrDefault() is { } reward) data["reward"] = reward;

        if (won.Count > 0)
        {
            if (owner == player) Learn(player);
            else Raise(new FriendAided(player, owner, "chime"));
        }

        data.With(Counts(player)).With(View(player, owner));
        data["pic"] = Charms.ByKind(Charms.StockOf(player).Owned);
        if (owner == player) data["nextMagicTime"] = UntilRefill(player);
        return Ok(data);
    }

    /// <summary>The player's own chime as it hangs now. If a refill was due, it has been done before this request.</summary>
    [Path("slingshot/getBox/")]
    public Reply Look(Player player) =>
        TakesPart(player) ? Ok(View(player, player)).Beside("targetBox", Chimes.Of(player).Flags()) : Refuse(ZALT_ERR.ESlingshotNotRun);

    [Path("slingshot/useMagicBottle/")]
    public Reply UseStick(Player player)
    {
        if (!TakesPart(player)) return Refuse(ZALT_ERR.ESlingshotNotRun);
        if (Chimes.Of(player).Hanging.Count() == Chime.Size) return Refuse(ZALT_ERR.ESlingshotUseGetData);
        if (!player.TrySpend(Stick, 1)) return Refuse(ZALT_ERR.EPropNotEnough);
        Chimes.Fill(player);
        return Ok(Counts(player).With(View(player, player)));
    }

    /// <summary>Whose chimes there are to visit, and whether a snowball is worth while there. Without the event, there are none.</summary>
    [Path("slingshot/friends/")]
    public Reply Friends(Player player)
    {
        IEnumerable<Player> owners = TakesPart(player) ? Get<Friendships>().Of(player).Select(Players.Get).Where(TakesPart) : [];
        var friends = owners.Select(friend => Json.From(new
        {
            uid = friend.Uid, canShot = Chimes.CanShoot(player, friend) ? 1 : 0, lastRefreshTime = Chimes.Of(friend).FilledAt,
        }));
        return Ok(new JsonArray([.. friends])).Beside("tipTime", Rules.RecallSeconds);
    }

    public bool MayVisit(Player player, Player owner) => owner == player || (Get<Friendships>().Are(player, owner) && TakesPart(owner));

    private JsonObject Own(Player player, ActivityRun run)
    {
        Leave(player);
        Chime chime = Chimes.Of(player);
        var state = player.State<SlingshotState>();
        JsonObject data = [];
        if (TakesPart(player))
        {
            if (!player.IsMadeUp && player.Claims.TryOnce(Lesson)) state.LessonLeft = Rules.LessonShots;
            if (IsBeginner(player)) Prepare(player, chime);
            else if (TryOpen(player, run) is { } opening) data["openingGift"] = opening.ToJson();
            if (!IsBeginner(player)) Get<ChimePeople>().LookIn(player);
        }

        return data.With(Counts(player)).With(View(player, player)).With(Charms.Describe(player)).With(new
        {
            hasMsg = News(player), newbie = state.LessonLeft, nextMagicTime = UntilRefill(player), recoverTime = Rules.RefillSeconds,
            activeStart = Written(run.Start), activeEnd = run.End == ActivityRun.Never ? "" : Written(run.End),
            endTime = run.End == ActivityRun.Never ? 0 : run.End - Clock.Now,
        });
    }

    private Reply Visit(Player player, int uid)
    {
        if (!TakesPart(player)) return Refuse(ZALT_ERR.ESlingshotNotRun);
        if (Players.Find(uid) is not { } owner || !MayVisit(player, owner))
            return Refuse(ZALT_ERR.ESlingshotIsNotFriend);
        Leave(player);
        Chimes.Of(owner).Guests.Add(player.Uid);
        player.State<SlingshotState>().Visiting = uid;
        return Ok(owner.Card().Profile(Clock.Now).With(Counts(player)).With(View(player, owner)));
    }

    private void Leave(Player player)
    {
        var state = player.State<SlingshotState>();
        if (state.Visiting != 0) Players.Get(state.Visiting).State<Chime>().Guests.Remove(player.Uid);
        state.Visiting = 0;
    }

    /// <summary>A lesson that was broken off goes on with a full chime, and always with snowballs.</summary>
    private void Prepare(Player player, Chime chime)
    {
        if (chime.Hanging.Count() < Chime.Size || chime.IsLoaded) Chimes.Fill(player);
        Rewards.Add(player, Ball, Math.Max(0, player.State<SlingshotState>().LessonLeft - player.Amount(Ball)));
    }

    /// <summary>Counts a guided hit. The last one brings the opening gift of snowballs, which others get at their first visit in a run.</summary>
    private void Learn(Player player)
    {
        if (!IsBeginner(player)) return;
        player.State<SlingshotState>().LessonLeft--;
        if (!IsBeginner(player) && Calendar.Current(Id) is { } run) TryOpen(player, run);
    }

    private Granted? TryOpen(Player player, ActivityRun run)
    {
        var state = player.State<SlingshotState>();
        if (state.OpenedRun == run.Number) return null;
        state.OpenedRun = run.Number;
        return Rewards.Grant(player, new Prize(Ball, Rules.OpeningBalls));
    }

    private int News(Player player)
    {
        CharmState charms = Charms.StateOf(player);
        return (charms.HasGiftNews ? GiftNews : 0) | (Charms.CanExchange(player) ? CanExchange : 0) | (charms.HasSwapNews ? SwapNews : 0);
    }

    private JsonObject View(Player player, Player owner)
    {
        Chime chime = Chimes.Of(owner);
        return Json.From(new
        {
            box = chime.Flags(), super = chime.SuperGift, canShot = Chimes.RoomFor(player, owner) > 0 ? 1 : 0,
            dragon = chime is { IsLoaded: true, IsEmpty: false } ? 1 : 0, // it keeps its bomb for the next filling
        }).AsObject();
    }

    private long UntilRefill(Player player) => Chimes.Of(player).RefillAt is > 0 and var time ? Math.Max(1, time - Clock.Now) : 0;

    private string Written(long time) => DateTimeOffset.FromUnixTimeSeconds(time).ToString(TimeFormat, CultureInfo.InvariantCulture);

    private static JsonObject Counts(Player player) =>
        Json.From(new { snowBall = player.Amount(Ball), magicBottle = player.Amount(Stick) }).AsObject();
}

[Saved("slingshot")]
internal sealed class SlingshotState
{
    /// <summary>Guided hits that are still to come.</summary>
    public int LessonLeft { get; set; }

    /// <summary>The run whose opening gift the player has had.</summary>
    public int OpenedRun { get; set; }

    /// <summary>Before whose chime the player stands; 0 for their own, or none.</summary>
    public int Visiting { get; set; }
}
