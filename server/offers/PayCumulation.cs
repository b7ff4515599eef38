namespace Tidewarden.Server;

/// <summary>Pays tiers for the gems that a player buys while the event runs.</summary>
internal sealed class PayCumulation : RunEvent<PayCumulationState>, IListener<Purchased>
{
    private const string Name = "cumuRecharge";

    protected override string Id => Name;

    private IReadOnlyList<Tier> Tiers => Tables.Rows<Tier>("RechargeTiers");

    [Path("action/detail/", "id", Name)]
    public Reply Describe(Player player)
    {
        if (Run is not { } run) return Refuse(ZALT_ERR.EPaypackageNotOpen);
        PayCumulationState state = StateOf(player) ?? new PayCumulationState();
        return Ok(new
        {
            config = Tiers.Select(tier => new
            {
                id = tier.Id, diamond = tier.Gems, reward = Prize.ToJson(Rewards.Sized(player, tier.Goods, tier.Amounts)),
            }),
            remainSec = run.End - Clock.Now, startDate = DateOf(run.Start), endDate = DateOf(run.End - 1),
            db = new
            {
                diamond = state.Bought,
                bitDone = Bits(tier => tier.Gems <= state.Bought),
                bitecv = Bits(tier => state.Claimed.Contains(tier.Id)),
            },
        });
    }

    [Path("action/reward/", "id", Name)]
    public Reply Claim(Player player, Form form)
    {
        if (StateOf(player) is not { } state) return Refuse(ZALT_ERR.EPaypackageNotOpen);
        if (Tiers.FirstOrDefault(tier => tier.Id == form.Int("Index")) is not { } tier || tier.Gems > state.Bought)
            return Refuse(ZALT_ERR.EParamVerify);
        if (!state.Claimed.Add(tier.Id)) return Refuse(ZALT_ERR.EHasReward);
        return Ok(Rewards.Grant(player, Rewards.Sized(player, tier.Goods, tier.Amounts)).ToJson());
    }

    /// <summary>A pack counts with the store's gems, also when a local channel gives more with it. The client counts in the same way.</summary>
    public void On(Purchased news)
    {
        if (news.Product.BuyType != BuyType.Diamond) return;
        PayCumulationState? running = StateOf(news.Player);
        if ((running ?? JustEndedOf(news.Player, news.PaidAt)) is not { } state) return;
        long before = state.Bought;
        state.Bought += (Get<Shop>().Find(news.Player, news.Product.Pid) ?? news.Product).Goods[0].Amount * news.Count;
        if (running is null) SystemRewards.Offer(news.Player, PrizesOf(news.Player, tier => tier.Gems > before && tier.Gems <= state.Bought));
    }

    protected override IEnumerable<Prize> Owed(Player player, PayCumulationState state) =>
        PrizesOf(player, tier => tier.Gems <= state.Bought && !state.Claimed.Contains(tier.Id));

    private IEnumerable<Prize> PrizesOf(Player player, Func<Tier, bool> isMeant) =>
        Tiers.Where(isMeant).SelectMany(tier => Rewards.Sized(player, tier.Goods, tier.Amounts));

    private int Bits(Func<Tier, bool> isSet) => Tiers.Where(isSet).Sum(tier => 1 << (tier.Id - 1));

    private sealed record Tier(int Id, long Gems, string[] Goods, long[] Amounts);
}

[Saved("payCumulation")]
internal sealed class PayCumulationState : RunState
{
    public long Bought { get; set; }
    public SortedSet<int> Claimed { get; } = [];
}
