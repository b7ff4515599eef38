namespace Tidewarden.Server;

/// <summary>The keys of the properties that most features touch. The table Properties lists all that are counted.</summary>
internal static class Prop
{
    public const string Money = "money";
    public const string Energy = "tili";
    public const string Diamond = "diamond";
    public const string Star = "star";
}
