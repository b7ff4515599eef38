namespace Tidewarden.Server;

/// <summary>Sends spare cards to friends. Both albums change in one transaction.</summary>
internal sealed class CardPost : Feature
{
    /// <summary>Members of the union can be sent a card only when they have asked for it there.</summary>
    public static readonly FriendSource[] Receivers = [FriendSource.Platform, FriendSource.Search, FriendSource.Recommendation, FriendSource.Invitation];

    private const string AskedInUnion = "family";

    private Albums Albums => Get<Albums>();

    /// <summary>When cards can be sent: always, but for a pause.</summary>
    public (long Opens, long Closes) Window => (Shared.Get<Pause>("all").Until, long.MaxValue / 2);

    [Path("guardCard/send")]
    public Reply Send(Player player, Form form)
    {
        if (Get<CardBook>().Find(form.Int("cardId")) is not { } card) return Refuse(ZALT_ERR.EGuardCardGroupError);
        if (Players.Find(form.Int("fuid")) is not { } friend || !MayReceive(player, friend, form.Text("src")))
            return Refuse(ZALT_ERR.EGuardCardSendErrorFrdType);
        if (Refusal(player, friend, card) is { } code) return Refuse(code);

        Album album = Albums.Of(player);
        album.SentToday++;
        album.SentTo[friend.Uid] = album.SentTo.GetValueOrDefault(friend.Uid) + 1;
        Hand(player, friend, card);
        var news = new CardSent(player, friend, card.Id, form.Text("src"), form.Text("fysendMsgID"));
        Raise(news);
        return Ok(new GuardCardSendRsp { IsSuc = 1, FySendAddCtb = news.Contribution });
    }

    /// <summary>Why the card cannot go to that friend; null if it can. Whether the two may send each other cards at all is not asked here.</summary>
    public ZALT_ERR? Refusal(Player sender, Player friend, CardKind card)
    {
        Album album = Albums.Of(sender);
        CardCopies copies = album.Cards.GetValueOrDefault(card.Id) ?? new CardCopies();
        return card.IsGold && !Get<CardEvents>().IsSwapped(sender, card) ? ZALT_ERR.EGuardCardSendFrdUnableToGet
            : Window.Opens > Clock.Now ? ZALT_ERR.EGuardCardGetNewCardInfoErr
            : copies.Number < 2 ? ZALT_ERR.EGuardCardSendNoCard
            : copies.Received == copies.Number ? ZALT_ERR.EGuardCardSendRecvCanNotSend
            : album.SentToday >= Get<CardBook>().SendsADay ? ZALT_ERR.EGuardCardSendOverSendLimit
            : card.Island > friend.Island.Id ? ZALT_ERR.EGuardCardSendFuidPlanetLow
            : null;
    }

    /// <summary>Moves one copy, and tells the friend of it.</summary>
    public void Hand(Player sender, Player friend, CardKind card)
    {
        Albums.Of(sender).Cards[card.Id].Number--;
        Albums.Add(friend, card, 1, received: true);
        Albums.AddLine(sender, new CardLine(friend.Uid, card.Id, Clock.Now, IsReceived: false));
        Albums.AddLine(friend, new CardLine(sender.Uid, card.Id, Clock.Now, IsReceived: true));
        Pushes.Send(friend.Uid, sender.Card().Profile(Clock.Now).With(new { msgType = "guardCard", cardId = card.Id, num = 1, fuid = sender.Uid }));
    }

    [Command("pause-card-post", "nobody can send a card for so long (1h); a client learns of it at its next login")]
    public void Rest(TimeSpan length) => Shared.Get<Pause>("all").Until = Clock.Now + (long)length.TotalSeconds;

    private static bool MayReceive(Player sender, Player friend, string source) =>
        sender.Friends.GetValueOrDefault(friend.Uid) is { } friendship
        && (friendship.Sources.Overlaps(Receivers) || source == AskedInUnion && friendship.Sources.Contains(FriendSource.Union));

    [Saved("cardPostPause")]
    private sealed class Pause
    {
        public long Until { get; set; }
    }
}

/// <summary>Raised when a player has sent a friend a card.</summary>
/// <param name="Source">"family" when a member of the union had asked for it.</param>
/// <param name="Message">The message in which they did.</param>
internal sealed record CardSent(Player Sender, Player Friend, int Card, string Source, string Message)
{
    /// <summary>What the sender has gained in the union. A listener sets it.</summary>
    public int Contribution { get; set; }
}
