namespace Tidewarden.Server;

/// <summary>Who owns which cards, and the prizes of complete groups.</summary>
internal sealed class Albums : Feature, IPrizeKind
{
    /// <summary>
    /// Of the cards that their island has opened, made-up players own so many percent, less so many for each star of the card: 63 percent of those
    /// with one star, 27 of those with five.
    /// </summary>
    private const int OwnedByPeople = 72, LessAStar = 9;

    private const long FarOff = 365L * ServerClock.SecondsADay;

    public string PrizeKey => CardBook.Card;

    private CardBook Book => Get<CardBook>();

    public Album Of(Player player)
    {
        var album = player.State<Album>();
        if (player.IsMadeUp && !album.IsFilled) Fill(player, album);
        return album;
    }

    /// <summary>The first copy of a card brings its stars. The client adds them as it shows the card.</summary>
    public void Add(Player player, CardKind card, int copies, bool received = false)
    {
        if (copies < 1) return;
        Album album = Of(player);
        if (!album.Cards.TryGetValue(card.Id, out CardCopies? owned)) album.Cards[card.Id] = owned = new CardCopies();
        if (owned.Number == 0) Rewards.Add(player, Prop.Star, card.Stars);
        owned.Number += copies;
        if (received) owned.Received += copies;
    }

    /// <summary>For made-up people who are to give the card: they keep the last copy too, so they find a spare one first.</summary>
    public void FindSpare(Player person, CardKind card)
    {
        if (Of(person).Copies(card.Id) < 2) Add(person, card, 2);
    }

    public bool IsComplete(Player player, GuardCardNewConfig group) => Book.CardsOf(group).All(Of(player).Has);

    public void AddLine(Player player, CardLine line)
    {
        List<CardLine> lines = Of(player).Lines;
        lines.Add(line);
        if (lines.Count > Book.LinesKept) lines.RemoveAt(0);
    }

    public Prize Give(Player player, Prize prize)
    {
        CardKind card = Book.Find(prize.SubKey) ?? throw new ArgumentException($"There is no card {prize.SubKey}.");
        Add(player, card, (int)prize.Amount);
        return prize;
    }

    [Path("guardCard/info")]
    public Reply Info(Player player)
    {
        Album album = Of(player);
        (long opens, long closes) = Get<CardPost>().Window;
        var reply = new GuardCardInfoRsp
        {
            CardList = { album.Cards.Select(card => new GuardCardItem { CardId = card.Key, Num = card.Value.Number, Recv = card.Value.Received }) },
            CompleteGroupList = { album.RewardedGroups.Select(group => (uint)group) },
            SendMax = (uint)Book.SendsADay,
            SendTimes = (uint)player.Claims.CountToday(CardPost.SentToday, Clock),
            ShowPlanet = (uint)player.Island.Id,
            SendFrdType = string.Join(',', CardPost.Receivers.Select(source => (int)source)),
            SendCntList = { album.SentTo.Select(sent => new GuardCardSendItem { Fuid = (ulong)sent.Key, Count = (uint)sent.Value }) },
            SendStartTime = (int)Math.Clamp(opens - Clock.Now, -FarOff, FarOff),
            SendEndTime = (int)Math.Clamp(closes - Clock.Now, -FarOff, FarOff),
            OpenGroup = (int)Book.Groups.Max(group => group.GroupId),
            GodCardNum = Get<WildCards>().HeldBy(player).Count,
            Ext = Get<CardUpgrades>().SeasFor(player).Length > 0 ? 1 : 0,
            CardBoxList = { Get<CardBoxes>().Types.Select(box => new GuardCardBoxNumItem { CardBoxId = box.Type, GetNum = box.Cards }) },
            GodCardRemainime = Get<WildCards>().SecondsLeft(player),
            OfflineGodCardExpire = album.ExpiredAway,
        };
        album.ExpiredAway = 0;
        return Ok(reply);
    }

    [Path("guardCard/complete")]
    public Reply Complete(Player player, Form form)
    {
        if (Book.Group(form.Int("groupId")) is not { } group) return Refuse(ZALT_ERR.EGuardCardGroupError);
        if (Of(player).RewardedGroups.Contains((int)group.GroupId)) return Refuse(ZALT_ERR.EGuardCardHadComplete);
        if (!IsComplete(player, group)) return Refuse(ZALT_ERR.EGuardCardUnComplete);
        Of(player).RewardedGroups.Add((int)group.GroupId);
        Prize[] prizes = [.. group.Reward.Select(item => new Prize(item.Type, item.Num, item.Param))];
        return Ok(new GuardCardCompleteRsp { Data = Rewards.Grant(player, prizes).ToMessage() });
    }

    [Path("guardCard/message")]
    public Reply Messages(Player player) => Ok(new GuardCardMessageRsp
    {
        List =
        {
            Of(player).Lines.Select(line => new GuardCardMessageItem
            {
                Fuid = (ulong)line.Friend, CardId = (uint)line.Card, Time = (uint)line.At, Type = line.IsReceived ? 1u : 0,
            }),
        },
    });

    // By uid and card, so that it needs no dice and is the same in every world.
    private void Fill(Player person, Album album)
    {
        album.IsFilled = true;
        foreach (CardKind card in Book.All.Where(card => card.Island <= person.Island.Id))
        {
            int luck = new Random(person.Uid * 10_007 + card.Id).Next(100);
            if (luck < OwnedByPeople - card.Stars * LessAStar)
                album.Cards[card.Id] = new CardCopies { Number = 1 + luck % 4 };
        }
    }
}
