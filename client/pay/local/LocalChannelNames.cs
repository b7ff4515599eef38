namespace Tidewarden.Client;

/// <summary>The ids of the payment channels.</summary>
public static class LocalChannelNames
{
    public const string Official = "OFFICIAL";
    public const string VNP = "VNP", VTT = "VTT", ZING = "ZING", GATE = "GATE", MOMOPAY = "MOMOPAY";
    public const string MOL = "MOL", TrueWallet = "TrueWallet";

    /// <summary>Only reports know it.</summary>
    public const string TWPAY = "TWPAY";

    public static IReadOnlyList<string> SupportLocalChannels { get; } = [VNP, VTT, ZING, GATE, MOMOPAY, MOL, TrueWallet];
}

/// <param name="WaitTime">Seconds for which a gateway's result is awaited.</param>
public sealed record LocalPaymentCfgItem(string ChannleId, int SortIndex, int WaitTime, bool ShowTag);
