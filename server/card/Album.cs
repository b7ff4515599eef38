namespace Tidewarden.Server;

/// <summary>A player's cards. Read it through <see cref="Albums.Of"/>, which fills those of the made-up players.</summary>
[Saved("cards")]
internal sealed class Album
{
    public SortedDictionary<int, CardCopies> Cards { get; set; } = [];

    /// <summary>The groups whose prize was taken.</summary>
    public SortedSet<int> RewardedGroups { get; set; } = [];

    /// <summary>The seas whose upgrade was taken.</summary>
    public SortedSet<int> UpgradedSeas { get; set; } = [];

    /// <summary>How many cards each friend has ever been sent.</summary>
    public SortedDictionary<int, int> SentTo { get; set; } = [];

    /// <summary>The latest last.</summary>
    public List<CardLine> Lines { get; set; } = [];

    /// <summary>When each wild card expires, the earliest first.</summary>
    public List<long> WildCards { get; set; } = [];

    /// <summary>Wild cards that expired while the client was not running, and of which it has not heard.</summary>
    public int ExpiredAway { get; set; }

    /// <summary>Made-up players own cards from their first use of the album on.</summary>
    public bool IsFilled { get; set; }

    public int Copies(int card) => Cards.GetValueOrDefault(card)?.Number ?? 0;

    public bool Has(CardKind card) => Copies(card.Id) > 0;
}

internal sealed class CardCopies
{
    public int Number { get; set; }

    /// <summary>Copies that friends have given. They can be neither sent on nor exchanged.</summary>
    public int Received { get; set; }

    /// <summary>One copy is always kept.</summary>
    public int Spare => Math.Max(0, Number - Math.Max(1, Received));
}

/// <summary>A card that was sent or received. An expired wild card is noted as card 1 from friend 0.</summary>
internal sealed record CardLine(int Friend, int Card, long At, bool IsReceived);
