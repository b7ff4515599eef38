using System.Globalization;

namespace Tidewarden.Server;

/// <summary>The star exchange: spare copies for prizes. Each run has its own limits.</summary>
internal sealed class CardExchange : Feature, IActivity
{
    private const string Id = "guardCardExchange";

    public IEnumerable<string> ActivityIds => [Id];

    private IReadOnlyList<OfferRow> Offers => Tables.Rows<OfferRow>("CardOffers");

    [Path("action/detail/", "id", Id)]
    public Reply Describe(Player player)
    {
        SortedDictionary<int, int> taken = TakenBy(player);
        return Ok(new
        {
            exchangeInfo = Offers.Select(offer => new JsonObject
            {
                ["id"] = offer.Id, ["reward"] = Prize.ToJson([offer.Goods]), ["star"] = offer.Stars, ["limit"] = offer.Limit,
                ["times"] = taken.GetValueOrDefault(offer.Id),
            }),
        });
    }

    /// <summary>The cards come as "1203:2_1507:1". What their stars exceed the price by is lost.</summary>
    [Path("action/reward/", "id", Id)]
    public Reply Exchange(Player player, Form form)
    {
        if (Get<ActivityCalendar>().RunFor(player, Id) is null) return Refuse(ZALT_ERR.EActionOffOnline);
        if (Offers.FirstOrDefault(offer => offer.Id == form.Int("exchangeId")) is not { } offer)
            return Refuse(ZALT_ERR.EGuardCardGroupError);
        SortedDictionary<int, int> taken = TakenBy(player);
        if (taken.GetValueOrDefault(offer.Id) >= offer.Limit) return Refuse(ZALT_ERR.EGuardCardExchangeOverLimit);
        if (Read(form.Text("idList")) is not { } chosen) return Refuse(ZALT_ERR.EGuardCardGroupError);

        SortedDictionary<int, CardCopies> cards = Get<Albums>().Of(player).Cards;
        if (chosen.Any(pair => pair.Value > (cards.GetValueOrDefault(pair.Key.Id)?.Spare ?? 0)))
            return Refuse(ZALT_ERR.EGuardCardSendNoCard);
        if (chosen.Sum(pair => (long)pair.Key.Stars * pair.Value) < offer.Stars)
            return Refuse(ZALT_ERR.EGuardCardStarLessThanNeed);
        if (!Rewards.HasRoom(player, offer.Goods)) return Refuse(ZALT_ERR.EOutLimit);

        foreach ((CardKind card, int count) in chosen.Where(pair => pair.Value > 0)) cards[card.Id].Number -= count;
        taken[offer.Id] = taken.GetValueOrDefault(offer.Id) + 1;
        return Ok(Rewards.Grant(player, offer.Goods).ToJson());
    }

    /// <summary>Null for a card that does not exist or stands there twice, and for a count below 0.</summary>
    private Dictionary<CardKind, int>? Read(string list)
    {
        Dictionary<CardKind, int> chosen = [];
        foreach (string pair in list.Split('_'))
        {
            if (pair.Split(':') is not [var id, var number] || !int.TryParse(id, CultureInfo.InvariantCulture, out int card)
                || !int.TryParse(number, CultureInfo.InvariantCulture, out int count) || count < 0
                || Get<CardBook>().Find(card) is not { } kind || !chosen.TryAdd(kind, count)) return null;
        }

        return chosen;
    }

    private SortedDictionary<int, int> TakenBy(Player player) => Get<ActivityCalendar>().StateOf<Exchanges>(player, Id).Taken;

    private sealed record OfferRow(int Id, string Prize, int Amount, int Stars, int Limit)
    {
        public Prize Goods => Server.Prize.Parse(Prize, Amount);
    }

    [Saved("cardExchange")]
    private sealed class Exchanges : RunState
    {
        /// <summary>How often each offer was taken.</summary>
        public SortedDictionary<int, int> Taken { get; } = [];
    }
}
