namespace Tidewarden.Client;

/// <summary>The help for a player whose island was wrecked while they were away.</summary>
public static class BrokeProtect
{
    /// <summary>Opens the window UIBrokeProtect.</summary>
    public sealed record Param(int level, string rewardUrl);
}
