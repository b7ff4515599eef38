using System.Security.Cryptography;
using System.Text;

namespace Tidewarden.Wire;

/// <summary>The game's account with the local payment gateways. Both ends must be set to the same.</summary>
public sealed record GatewayAccount
{
    public const string SmsChannel = "psms", WalletChannel = "truewallet", Currency = "THB";

    public string SmsServerId { get; init; } = "3872";
    public string WalletServerId { get; init; } = "8013";

    /// <summary>32 lower-case hex digits.</summary>
    public string SecretKey { get; init; } = "4d9a07c2e61b58f3a0d7c49e2b6f1835";

    public string AppKey { get; init; } = "47103958";
    public string BankGoodsKey { get; init; } = "TRW582";
    public string PointCardGoodsKey { get; init; } = "TRW581";

    public static string VendorOf(string cardChannel) => cardChannel == "GATE" ? "vietnamFPT" : "vietnam" + cardChannel;

    /// <summary>The signature of a payment by text message or wallet.</summary>
    public string Sign(string channel, string productId, string orderId, string price, string serverId, string uid) =>
        Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(channel + productId + orderId + price + serverId + uid + SecretKey)));

    public override string ToString() => nameof(GatewayAccount);
}

/// <summary>What follows a gateway's host.</summary>
public static class GatewayPaths
{
    /// <summary>Below the server's address: the host of all four stand-ins.</summary>
    public const string Root = "gateways";

    public const string Sms = "/sms/pay/s2s", Wallet = "/ewallet/pay";
    public const string Bank = "/api/onlineBank/megabankDeposite", PointCard = "/api/complementary/thaicashcardwebpay";

    /// <summary>Where a desktop's text messages go.</summary>
    public const string SmsCentre = "/sms/centre";
}
