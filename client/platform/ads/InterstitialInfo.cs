namespace Tidewarden.Client;

/// <summary>What the server knows of a player that decides about interstitials.</summary>
public sealed class InterstitialInfo
{
    public int VideoTimes { get; set; }
}
