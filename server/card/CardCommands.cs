namespace Tidewarden.Server;

/// <summary>The control commands that arrange an album. "grant guardCardBox-2 1" and the like give the rest.</summary>
internal sealed class CardCommands : Feature
{
    private CardBook Book => Get<CardBook>();

    private Albums Albums => Get<Albums>();

    [Command("card", "gives so many copies of a card without a show (its group times 100, and its place from 0); "
        + "a client learns of it at its next login")]
    public void Give(Player player, int card, int copies = 1) =>
        Albums.Add(player, Book.Find(card) ?? throw new ControlException($"There is no card {card}."), copies);

    [Command("card-group", "fills a group but for its last cards, as many as this says")]
    public void Fill(Player player, int group, int missing = 0)
    {
        GuardCardNewConfig row = Book.Group(group) ?? throw new ControlException($"There is no group {group}.");
        foreach (CardKind card in Book.CardsOf(row).SkipLast(missing).Where(card => !Albums.Of(player).Has(card)))
            Albums.Add(player, card, 1);
    }

    [Command("card-upgrade", "completes a sea and takes its groups' prizes for granted, so that the next login offers its upgrade")]
    public void OfferUpgrade(Player player, int sea = 1)
    {
        foreach (GuardCardNewConfig group in Book.Groups.Where(group => group.SetId == sea))
        {
            Fill(player, (int)group.GroupId);
            Albums.Of(player).RewardedGroups.Add((int)group.GroupId);
        }

        Albums.Of(player).UpgradedSeas.Remove(sea);
    }

    [Command("wild-card-left", "the player's wild cards expire in so long (90s); a client learns of it at its next login")]
    public void SetExpiry(Player player, TimeSpan left)
    {
        List<long> held = Get<WildCards>().HeldBy(player);
        if (held.Count == 0) throw new ControlException("The player has no wild card.");
        long expires = Clock.Now + (long)left.TotalSeconds;
        for (int i = 0; i < held.Count; i++) held[i] = expires;
        Deeds.At(expires, new WildCards.WildCardExpires(player.Uid));
    }

    [Command("cards", "the player's cards as CARD:COPIES:RECEIVED")]
    public string Show(Player player) =>
        string.Join(' ', Albums.Of(player).Cards.Select(card => $"{card.Key}:{card.Value.Number}:{card.Value.Received}"));
}
