namespace Tidewarden.Client;

/// <summary>The order of the ships during a round, by how far each has to go. The searches run on other threads, one by one, with pauses.</summary>
public sealed class UnionCompetitionModelRuntimeRanking
{
    private const double SecondsBetweenPasses = 1.5;
    private const double SecondsAfterSearch = 0.1;

    private UnionCompetitionModelMap _modelMap = new();
    private Routine? _passes;
    private UnionCompetitionModelTeam[] _teamsList = [];
    private uint _myTeamId;
    private uint[] _sortedList = [];
    private bool _isMeReachFinishLine;

    public bool Enabled { get; set; } = true;

    /// <summary>A pass is under way.</summary>
    public bool Ranking { get; private set; }

    /// <summary>A routine.</summary>
    public IEnumerator Initialize(UnionCompetitionModelMap modelMap, Action<bool>? onInitializeResult)
    {
        _modelMap = modelMap;
        onInitializeResult?.Invoke(true);
        yield break;
    }

    public void Start() => _passes ??= CoroutineProxy.StartWithoutStop(DoRuntimeRanking());

    public void CopyTeamRuntime(IEnumerable<UnionCompetitionModelTeam>? TeamsList, UnionCompetitionModelTeam? myTeam)
    {
        _teamsList = [.. TeamsList ?? []];
        _myTeamId = myTeam?.GetTeamId() ?? 0;
    }

    public void ClearRankingList()
    {
        _sortedList = [];
        _isMeReachFinishLine = false;
    }

    /// <summary>Team ids, the best first: those across the line in the order of the list, those without a way last.</summary>
    public void DumpRankingList(List<uint> resultList, out bool isMeReachFinishLine)
    {
        isMeReachFinishLine = _isMeReachFinishLine;
        resultList.Clear();
        resultList.AddRange(_sortedList);
    }

    public void Destroy()
    {
        _passes?.Stop();
        _passes = null;
        Ranking = false;
    }

    private IEnumerator DoRuntimeRanking()
    {
        while (true)
        {
            yield return Wait.RealSeconds(SecondsBetweenPasses);
            if (!Enabled) continue;
            Ranking = true;
            OrderedDictionary<uint, long> pathLengths = [];
            foreach (UnionCompetitionModelTeam team in _teamsList) yield return Measure(team, pathLengths);
            _sortedList = [.. pathLengths.OrderBy(static team => team.Value).Select(static team => team.Key)];
            Ranking = false;
        }
    }

    private IEnumerator Measure(UnionCompetitionModelTeam team, OrderedDictionary<uint, long> pathLengths)
    {
        uint teamId = team.GetTeamId();
        if (team.RuntimeInfoModel.ReachFinishLine())
        {
            pathLengths[teamId] = 0;
            _isMeReachFinishLine |= _myTeamId != 0 && teamId == _myTeamId;
            yield break;
        }

        team.RuntimeInfoModel.GetCurrentPos(out long x, out long y);
        _modelMap.TryGetGridIndexByLongValue(x, y, out uint row, out uint column);
        BackgroundWork<long> search = Background.Run(() => _modelMap.FindPathLength(row, column));
        yield return search;
        if (search.Error is { } error) Debug.LogException(error);
        else pathLengths[teamId] = search.Result;
        yield return Wait.RealSeconds(SecondsAfterSearch);
    }
}
