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

/// <summary>An application for a withdrawal.</summary>
internal sealed class CashApplication
{
    private const int ShownOfAccount = 4;

    public int Id { get; init; }

    /// <summary>0 for a prize of the wheel.</summary>
    public int Tier { get; init; }

    public int Amount { get; init; }
    public string Country { get; init; } = "";
    public EarningOnlineChannelType Way { get; init; }

    /// <summary>A bank, an operator, or the e-wallet's own name.</summary>
    public string Channel { get; init; } = "";

    public string Holder { get; init; } = "";

    /// <summary>The last characters of the account, which is not kept.</summary>
    public string AccountEnd { get; init; } = "";

    /// <summary>So the audit will refuse it.</summary>
    public bool IsAccountTooShort { get; init; }

    public EarningOnlineAuditStatus Status { get; set; }
    public long AppliedAt { get; init; }
    public long FinishedAt { get; set; }

    /// <summary>Whether the player was rewarded for sharing the application, and for sharing its payment.</summary>
    public bool IsApplyingPaid { get; set; }
    public bool IsPaymentPaid { get; set; }

    private bool IsCard => Way == EarningOnlineChannelType.Phone;

    /// <summary>Never more than half of it: four characters would be all of a short one.</summary>
    public static string EndOf(string account) => account[^Math.Min(ShownOfAccount, account.Length / 2)..];

    public EarningOnlineApplyInfo ToMessage()
    {
        var message = new EarningOnlineApplyInfo
        {
            ApplyID = Id, Stage = Tier, WithDrawAmount = Amount, Country = Country.ToLowerInvariant(), ChannelType = Way, Channel = Channel,
            AuditStatus = Status, ApplyTime = AppliedAt, FinishTime = FinishedAt, UpdateTime = Math.Max(AppliedAt, FinishedAt),
        };
        if (IsCard) message.PhoneInfo = Card();
        else
        {
            message.Name = Holder;
            message.ChannelNum = "****" + AccountEnd;
        }

        return message;
    }

    /// <summary>Nobody could take it for a real one.</summary>
    public EarningOnlineApplyPhoneInfo Card() => new()
    {
        Serial = $"DEMO-{Id:0000}", Pin = $"NOT-REAL-{Id:0000}", Exp = "EarningOnline.Phone.never", Product = Channel, Denomination = Amount,
    };
}
