namespace Tidewarden.Client;

/// <summary>The unions' boards. Nobody can found a union yet, so they are empty.</summary>
public sealed class UnionRank
{
    /// <summary>The places of the player's union.</summary>
    public int StarRank { get; internal set; }

    public int CtbRank { get; internal set; }

    /// <summary>Seconds; negative while no season runs.</summary>
    public int SeasonExpireTime { get; internal set; } = -1;

    internal List<UnionInfoData> Unions { get; } = [];

    public List<UnionInfoData> GetStarRankList() => [.. Unions.OrderByDescending(union => union.TotalStars)];

    public List<UnionInfoData> GetCtbRankList() => [.. Unions.OrderByDescending(union => union.Contribution)];

    /// <summary>A routine. The result says whether the board came.</summary>
    public IEnumerator RequestStarRankData(CoroutineResult? result = null) => RequestCtbRankData(result);

    /// <inheritdoc cref="RequestStarRankData"/>
    public IEnumerator RequestCtbRankData(CoroutineResult? result = null)
    {
        result?.SetResult(true);
        yield break;
    }
}

/// <summary>All that is known of unions.</summary>
public sealed class UnionModel
{
    private readonly UnionRank _rank = new();

    public UnionRank GetUnionRank() => _rank;
}

public static class UnionDefine
{
    static UnionDefine() => World.Resetting += () => IsUnionOpen = true;

    /// <summary>False while this server has not opened its unions yet.</summary>
    public static bool IsUnionOpen { get; set; } = true;
}

public static class UnionUtils
{
    /// <summary>The days until unions open.</summary>
    public static int GetStartTimeDay() => 0;

    public static bool IsLessThanOneDay(int seconds) => seconds < NewDays.SecondPerDay;

    /// <summary>The ground of a position's tag: 1 chief, 2 deputy, 3 elder.</summary>
    public static Sprite? GetUnionMemberTypeBG(int position) =>
        Archives.Find<Sprite>(position switch { 1 => "kit/tile-gold", 2 => "kit/tile-violet", _ => "kit/tile-green" });

    public static string GetUnionMemberTypeDesc(int position) => Language.GetText($"Chat.position.{position}");
}
