namespace Tidewarden.Client;

/// <summary>The spare copies that are to pay for an offer, and their stars.</summary>
internal sealed class CardChoice
{
    /// <summary>By card id.</summary>
    public Dictionary<int, int> Copies { get; } = [];

    public int Stars { get; private set; }

    public void Change(GuardCardCardData card, bool isAdded)
    {
        Stars = Math.Max(0, Stars + (isAdded ? card.StarNum : -card.StarNum));
        Copies[card.Id] = Math.Max(0, Copies.GetValueOrDefault(card.Id) + (isAdded ? 1 : -1));
    }

    /// <summary>Tops the choice up to the price, the cheapest copies first. False, with the choice as it was, when all fall short.</summary>
    public bool TryReach(int price, List<GuardCardCardData> spareCards)
    {
        var before = new Dictionary<int, int>(Copies);
        int starsBefore = Stars;
        spareCards.Sort(static (one, other) => (one.CardType, one.StarNum).CompareTo((other.CardType, other.StarNum)));
        foreach (GuardCardCardData card in spareCards)
            while (Stars < price && Copies.GetValueOrDefault(card.Id) < card.LeftNum) Change(card, isAdded: true);
        if (Stars >= price) return true;

        Stars = starsBefore;
        Copies.Clear();
        foreach ((int id, int count) in before) Copies[id] = count;
        return false;
    }
}
