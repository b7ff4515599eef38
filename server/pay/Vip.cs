namespace Tidewarden.Server;

/// <summary>The subscription. It does not renew; on each of its days it brings the goods of its product again.</summary>
internal sealed class Vip : Feature, ILoginPart, IActivity, IHabit, IListener<Purchased>
{
    /// <summary>In how many seconds the subscription ends.</summary>
    private const string Remain = "subscribeRemain";

    private enum Status { None, Subscribed, GiftWaits }

    public IEnumerable<string> ActivityIds => ["subscribe"];

    public double TimesADay => Rules.VipPeoplePercent / 100.0 / Rules.VipDays;

    private ShopRules Rules => Get<Shop>().Rules;

    private long Length => (long)Rules.VipDays * ServerClock.SecondsADay;

    public bool List(Player player, ActivityRun run, JsonObject entry) => Weekly(player) != null;

    public void AddToLogin(SignIn signIn, JsonObject reply)
    {
        Status status = StatusOf(signIn.Player);
        if (status == Status.GiftWaits) signIn.Player.State<Gifts>().AnnouncedDay = Clock.Today;
        reply["isSubscribeReward"] = (int)status;
        reply[Remain] = RemainOf(signIn.Player);
    }

    /// <summary>The purchase has brought today's gift. A second one that was paid meanwhile adds its days.</summary>
    public void On(Purchased news)
    {
        if (news.Product.BuyType != BuyType.Subscription) return;
        news.Player.VipUntil = Math.Max(news.Player.VipUntil, Clock.Now) + Length;
        news.Player.State<Gifts>().LastDay = Clock.Today;
        news.Data[Remain] = RemainOf(news.Player);
    }

    [Path("subscribe/reward")]
    public Reply Collect(Player player)
    {
        // A gift that was announced before midnight may be opened after it.
        var gifts = player.State<Gifts>();
        int day = IsOwed(player, gifts.AnnouncedDay) ? gifts.AnnouncedDay : Clock.Today;
        Status status = StatusOf(player);
        if (day == Clock.Today && status != Status.GiftWaits)
            return Refuse(status == Status.None ? ZALT_ERR.ESubscribeNotSubscribe : ZALT_ERR.ESubscribeHadRewarded);
        if (Weekly(player) is not { } weekly) return Refuse(ZALT_ERR.ESubscribeNoRewardErr);
        gifts.LastDay = day;
        return Ok(Rewards.Grant(player, weekly.Goods).ToJson());
    }

    public void Act(Player person)
    {
        if (person.VipUntil <= Clock.Now) person.VipUntil = Clock.Now + Length;
    }

    [Seed("vip")]
    public void SubscribeSome(Player player, Dice dice)
    {
        if (player.IsMadeUp && dice.Percent(Rules.VipPeoplePercent))
            player.VipUntil = Clock.Now + dice.Between(3600, (int)Length);
    }

    [Command("vip", "the player is a subscriber for so long from now (0s ends it); the client learns it at its next login")]
    public void Grant(Player player, TimeSpan length) => player.VipUntil = Clock.Now + (long)length.TotalSeconds;

    private long RemainOf(Player player) => Math.Max(0, player.VipUntil - Clock.Now);

    private Product? Weekly(Player player) => Get<Shop>().Listed(player).FirstOrDefault(product => product.BuyType == BuyType.Subscription);

    private Status StatusOf(Player player) =>
        player.VipUntil <= Clock.Now ? Status.None
        : IsOwed(player, Clock.Today) ? Status.GiftWaits
        : Status.Subscribed;

    // Seven days that begin at noon touch eight dates. The first has had the gift of the purchase, so the last has none.
    private bool IsOwed(Player player, int day) => player.State<Gifts>().LastDay < day && day < Clock.DayOf(player.VipUntil);

    [Saved("vipGifts")]
    private sealed class Gifts
    {
        public int LastDay { get; set; }

        /// <summary>The day whose gift the last login has announced.</summary>
        public int AnnouncedDay { get; set; }
    }
}
