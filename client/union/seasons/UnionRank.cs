namespace Tidewarden.Client;

/// <summary>The unions' boards. They are empty until the seasons are there.</summary>
public sealed class UnionRank
{
    private const int NoSeason = -1;

    private long _endsAt = NoSeason;

    /// <summary>The places of the player's union.</summary>
    public int StarRank { get; internal set; }

    public int CtbRank { get; internal set; }

    /// <summary>Seconds; negative while no season runs.</summary>
    public int SeasonExpireTime
    {
        get => _endsAt < 0 ? NoSeason : (int)Math.Max(0, _endsAt - NewDays.LocalTimeStamp);
        internal set => _endsAt = value < 0 ? NoSeason : NewDays.LocalTimeStamp + value;
    }

    internal List<UnionInfoData> Unions { get; } = [];

    /// <summary>Without seconds there is no season.</summary>
    public void SetEndTimestamp(int seconds) => SeasonExpireTime = seconds > 0 ? seconds : NoSeason;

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

/// <summary>What the last season has brought. Nothing, so far.</summary>
public sealed class UnionRewardRank
{
    /// <summary>A routine.</summary>
    public IEnumerator RequestRewardRankData()
    {
        yield break;
    }
}

/// <summary>How last week went for the union, in a line above its chat.</summary>
public sealed class UnionPastRankInfo
{
    public event Action<string>? OnPastRankMessageChanged;

    public string Message { get; private set; } = "";

    public void RequestPastRankInfo() => OnPastRankMessageChanged?.Invoke(Message);
}
