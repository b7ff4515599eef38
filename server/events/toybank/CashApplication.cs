using System.Text.Json.Serialization;

namespace Tidewarden.Server;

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

    /// <summary>The audit refuses such an application.</summary>
    public bool IsAccountTooShort { get; init; }

    public EarningOnlineAuditStatus Status { get; set; }
    public long AppliedAt { get; init; }
    public long FinishedAt { get; set; }

    /// <summary>Whether the player was rewarded for sharing the application, and for sharing its payment.</summary>
    [JsonPropertyName("isApplyingPaid")] public bool HasSharedApplication { get; set; }
    [JsonPropertyName("isPaymentPaid")] public bool HasSharedPayment { get; set; }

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
        if (IsCard)
        {
            message.PhoneInfo = Card();
        }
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
