namespace Tidewarden.Client;

/// <summary>What a sector gives, as the table and the server name it.</summary>
public static class WheelItemType
{
    public const string Money = "money";
    public const string Attack = "fire";
    public const string Steal = "steal";
    public const string Energy = "tili";
    public const string Shield = "shield";
    public const string Help = "help";

    /// <summary>The jackpot.</summary>
    public const string Destiny = "destiny";

    public const string Seal = "seal";
    public const string Unseal = "unseal";
}
