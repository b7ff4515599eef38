namespace Tidewarden.Server;

/// <summary>All cards and groups, as the client's table has them, and the numbers of the table CardRules.</summary>
internal sealed class CardBook() : RuleTable("CardRules"), IActivity
{
    public const string Card = "guardCard", Box = "guardCardBox", WildCard = "guardCardGod", Function = "guardCard";

    public const int CardsAGroup = 100;

    private GuardCardNewConfigAry? _readFrom;
    private CardKind[] _all = [];

    public IEnumerable<string> ActivityIds => [Function];

    public IReadOnlyList<GuardCardNewConfig> Groups => Table.Ary;

    public IReadOnlyList<CardKind> All
    {
        get
        {
            if (_readFrom == Table) return _all;
            _readFrom = Table;
            _all = [.. Groups.SelectMany(group => group.Card.Select((card, index) =>
                new CardKind((int)group.GroupId * CardsAGroup + index, group, (int)card.Star, (int)card.UnlockPlanet, card.Nature > 0)))];
            return _all;
        }
    }

    public double FindPercent => Get<DayOfPlay>().FindPercent(Rule("findsADay"));
    public double MostPercent => Rule("mostPerThousand") / 10.0;
    public int WildPerThousand => Rule();
    public int WildCardLasts => Rule();
    public int SendsADay => Rule();
    public int LinesKept => Rule();
    public int GiftsADay => Rule();
    public int AskedPercent => Rule();
    public int AskedWait() => Between("asked");
    public int UpgradeStars => Rule();
    public int UpgradeEnergy => Rule();

    private GuardCardNewConfigAry Table => Tables.Get<GuardCardNewConfigAry>(ConfigKeys.GuardCardConfig);

    public CardKind? Find(int id) => All.FirstOrDefault(card => card.Id == id);

    public GuardCardNewConfig? Group(int id) => Groups.FirstOrDefault(group => group.GroupId == id);

    public IEnumerable<CardKind> CardsOf(GuardCardNewConfig group) => All.Where(card => card.Group == group);
}

/// <param name="Id">The group's id times 100, and the place in it.</param>
/// <param name="Island">From which the card can be had.</param>
internal sealed record CardKind(int Id, GuardCardNewConfig Group, int Stars, int Island, bool IsGold)
{
    /// <summary>How the content host's pictures name it.</summary>
    public string Picture => $"GuardCard.Card_{Group.GroupId}_{Id % CardBook.CardsAGroup}";

    /// <summary>The key of the text with the card's name.</summary>
    public string NameKey => $"GuardCard.CardName_{Group.GroupId}_{Id % CardBook.CardsAGroup}";
}
