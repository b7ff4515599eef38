namespace Tidewarden.Client;

/// <summary>The functions of the unlock table that the code knows by name. Its other rows are activities.</summary>
public static class FunctionIds
{
    public const string Pet = "pet";
    public const string Bet = "bet";
    public const string GuardCard = "guardCard";
    public const string Union = "family";
    public const string Mine = "mineShell";
    public const string Skin = "skin";
}
