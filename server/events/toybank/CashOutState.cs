namespace Tidewarden.Server;

/// <summary>A player in the cash-out event. Everything in it is play money. Applications and a waiting prize outlive the run.</summary>
[Saved("cashOut")]
internal sealed class CashOutState : RunState
{
    public const int ApplicationsKept = 30;

    /// <summary>Invitations that were paid, by request and by message.</summary>
    public int RequestsPaid { get; set; }
    public int MessagesPaid { get; set; }

    /// <summary>Who has followed an invitation: the first fills the first stage.</summary>
    public List<int> Friends { get; } = [];

    /// <summary>The stages whose reward was taken.</summary>
    public SortedSet<int> Claimed { get; } = [];

    /// <summary>How often the player has taken each tier.</summary>
    public Dictionary<int, int> Taken { get; } = [];

    /// <summary>What the wheel gave and was not withdrawn yet.</summary>
    public WheelPrize? Waiting { get; set; }

    public int LastId { get; set; }

    /// <summary>The oldest first.</summary>
    public List<CashApplication> Applications { get; set; } = [];
}

/// <param name="Key">"thb" or "phoneCard".</param>
/// <param name="Image">The picture that the table gives it.</param>
internal sealed record WheelPrize(string Key, long Amount, string Image);
