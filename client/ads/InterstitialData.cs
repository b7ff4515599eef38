using pb;

namespace Tidewarden.Client;

/// <summary>One condition of a group of players: a name, and mostly a range from the first number up to, not including, the second.</summary>
public sealed class InterstitialCondition(ScreenCondition source)
{
    public string Name => source.Name;
    public int Param1 { get; } = Bound(source.Param1);
    public int Param2 { get; } = Bound(source.Param2);

    /// <summary>As an upper limit, -1 stands for none.</summary>
    internal static int Bound(int number) => number == -1 ? int.MaxValue : number;
}

/// <summary>A group of players who see interstitials.</summary>
public sealed class InterstitialData(ScreenADConfig source)
{
    public readonly List<InterstitialCondition> _conditionList = [.. source.Conds.Select(condition => new InterstitialCondition(condition))];

    public int GroupID => source.GroupID;
    public int IsOpen => source.IsOpen;
}
