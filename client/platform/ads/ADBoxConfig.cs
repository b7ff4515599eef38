namespace Tidewarden.Client;

/// <summary>One of the shop's boxes that a video opens.</summary>
/// <param name="EndTimestamp">The server's second from which it may be opened again.</param>
/// <param name="RewardNum">How many of its rewards one opening gives.</param>
public sealed record ADBoxConfig(string BoxID, RewardData RewardData, long EndTimestamp, int RewardNum)
{
    public const string FirstBox = "shopADGiftBox1";

    public long RemainWaitTime => EndTimestamp - UserData.ServerTime;
}
