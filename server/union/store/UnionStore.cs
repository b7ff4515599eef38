using System.Text.Json.Serialization;

namespace Tidewarden.Server;

/// <summary>What members buy with their contribution: the table UnionGoods. Its limits begin anew each week.</summary>
internal sealed class UnionStore : Feature
{
    private UnionRules Rules => Get<UnionRules>();

    [Path("family/mall")]
    public Reply List(Player player)
    {
        if (Get<Unions>().Of(player) is null) return Refuse(ZALT_ERR.EFamilyIdNotMatch);
        Purchases purchases = PurchasesOf(player);
        IEnumerable<Good> goods = Tables.Rows<Good>("UnionGoods").Where(good => Rewards.IsOfUse(player, good.Prize));
        JsonNode Describe(Good good) => Json.From(new
        {
            id = good.Id,
            goodID = good.GoodID,
            goodName = Prize.Parse(good.Prize, 1).Key,
            level = good.Level,
            contribution = good.Price,
            limit = good.Limit,
            exchanged = purchases.Counts.GetValueOrDefault(good.Id),
            rewardList = Prize.ToJson([Rewards.Sized(player, good.Prize, good.Amount)]),
        });
        return Ok().Beside(new
        {
            contribution = player.Amount(UnionContributions.Contribution),
            goodList = new JsonArray([.. goods.Select(Describe)]),
        });
    }

    /// <summary>The good is named by its "id", whatever the field is called.</summary>
    [Path("family/exchange")]
    public Reply Buy(Player player, Form form)
    {
        if (Get<Unions>().Of(player) is not { } union) return Refuse(ZALT_ERR.EFamilyIdNotMatch);
        if (Tables.Rows<Good>("UnionGoods").FirstOrDefault(row => row.Id == form.Int("goodID")) is not { } good)
            return Refuse(ZALT_ERR.EFamilyGoodNotExist);
        if (Rules.LevelOf(union) < good.Level) return Refuse(ZALT_ERR.EFamilyLevelNotEnough);
        Purchases purchases = PurchasesOf(player);
        int count = form.Int("num");
        int bought = purchases.Counts.GetValueOrDefault(good.Id);
        if (count < 1) return Refuse(ZALT_ERR.EFamilyParams);
        if (count > good.Limit - bought) return Refuse(ZALT_ERR.EFamilyGoodExchangeLimited);
        if (!player.TrySpend(UnionContributions.Contribution, (long)good.Price * count))
            return Refuse(ZALT_ERR.EFamilyContributionNotEnough);
        Prize goods = Rewards.Sized(player, good.Prize, (long)good.Amount * count);
        if (!Rewards.HasRoom(player, goods)) return Refuse(ZALT_ERR.EOutLimit);

        purchases.Counts[good.Id] = bought + count;
        Granted granted = Rewards.Grant(player, goods);
        return Ok(granted.ToJson()).Beside(new { exchanged = bought + count, contribution = player.Amount(UnionContributions.Contribution) });
    }

    private Purchases PurchasesOf(Player player) => player.State<Purchases>(Clock.Week(UnionMember.FirstDayOfWeek));

    private sealed record Good(int Id, int GoodID, int Level, int Price, int Limit, string Prize, int Amount);

    [Saved("unionPurchases")]
    private sealed class Purchases : IPeriod
    {
        [JsonPropertyName("week")] public int Period { get; set; }
        public Dictionary<int, int> Counts { get; set; } = [];
    }
}
