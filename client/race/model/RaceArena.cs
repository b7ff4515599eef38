using pb;

namespace Tidewarden.Client;

/// <summary>The room's teams, which of them is the player's, and how its rowers have answered.</summary>
internal sealed class RaceArena(UnionCompetitionModelMap map, UnionCompetitionFrameSync frameSync, UnionCompetitionModelRuntimeRanking ranking)
{
    private const uint NoTeam = uint.MaxValue;
    private const float SecondsBetweenResults = 0.5f;

    private readonly List<UnionCompetitionModelTeam> _listTeams = [];
    private uint _myTeamIndex = NoTeam;
    private IReadOnlyDictionary<uint, bool>? _latestMemberOperationResult;
    private float _memChangeAccTime;

    public event Action? Changed;

    public IReadOnlyList<UnionCompetitionModelTeam> Teams => _listTeams;

    public UnionCompetitionModelTeam? MyTeam => _myTeamIndex < _listTeams.Count ? _listTeams[(int)_myTeamIndex] : null;

    public UnionCompetitionModelTeam? GetTeam(uint teamId) => _listTeams.Find(team => team.GetTeamId() == teamId);

    /// <param name="checkOutTeamIndexSelf">Looks for the team that lists the player, and uses the server's index only if none does.</param>
    public void AnalyseArenaInfo(UnionCompetitionArenaInfo? arena, bool checkOutTeamIndexSelf)
    {
        if (arena is not null)
        {
            _myTeamIndex = checkOutTeamIndexSelf ? FindMyTeamIndex(arena.Teams, arena.MyTeamIndex) : arena.MyTeamIndex;
            RegenerateTeamList(arena.Teams);
            ranking.CopyTeamRuntime(_listTeams, MyTeam);
        }

        Changed?.Invoke();
    }

    public void AddNewTeamOnTeamJoinNotify(UnionCompetitionTeamInfo? teamInfo)
    {
        const string tag = "AddNewTeamOnTeamJoinNotify,";
        if (teamInfo?.BaseInfo is not { } newcomer)
        {
            Debug.LogError(tag, "teamInfo = null or teamInfo.baseInfo = null");
        }
        else if (GetTeam(newcomer.TeamId) is not null)
        {
            Debug.LogError(tag, "Duplicated team of:", newcomer.TeamId);
        }
        else
        {
            Add(teamInfo);
            ranking.CopyTeamRuntime(_listTeams, MyTeam);
            Debug.Log(tag, "New team add succeed:", newcomer.TeamName, "_listTeams.Count=:", _listTeams.Count);
            Changed?.Invoke();
        }
    }

    public void OnMemberOperationResultChanged(uint teamId, IReadOnlyDictionary<uint, bool> results)
    {
        if (teamId == MyTeam?.GetTeamId()) _latestMemberOperationResult = results;
    }

    public void Update()
    {
        for (int i = 0; i < _listTeams.Count; i++) _listTeams[i].Update();

        // Answers may come in every frame; the marks beside the names follow at a pace that can be read.
        _memChangeAccTime += Time.Delta;
        if (_memChangeAccTime <= SecondsBetweenResults || _latestMemberOperationResult is not { } results) return;
        _memChangeAccTime = 0;
        _latestMemberOperationResult = null;
        MyTeam?.HandleUnionCompetitionMemberOperationResult(results);
    }

    /// <summary>To be called after a reset of the frames, which ends the watching of the player's team. Here it begins again.</summary>
    public void Reset()
    {
        foreach (UnionCompetitionModelTeam team in _listTeams) team.Reset();
        ranking.CopyTeamRuntime(_listTeams, MyTeam);
        _memChangeAccTime = 0;
        _latestMemberOperationResult = null;
        if (MyTeam is { } mine) frameSync.AddTeamMemberOperationResultMonitor(mine.GetTeamId());
    }

    public void DestroyTeams()
    {
        foreach (UnionCompetitionModelTeam team in _listTeams) team.Destroy();
        _listTeams.Clear();
    }

    private static uint FindMyTeamIndex(IList<UnionCompetitionTeamInfo> teams, uint myTeamIndex)
    {
        uint uid = (uint)Global.userData.uid;
        for (int i = 0; i < teams.Count; i++)
            if (teams[i].Captain?.BaseInfo?.Uid == uid || teams[i].TeamMemberList.Any(member => member.BaseInfo?.Uid == uid))
                return (uint)i;
        return myTeamIndex;
    }

    private void RegenerateTeamList(IEnumerable<UnionCompetitionTeamInfo> teamDataList)
    {
        DestroyTeams();
        foreach (UnionCompetitionTeamInfo teamInfo in teamDataList) Add(teamInfo);
        if (MyTeam is { } mine) frameSync.AddTeamMemberOperationResultMonitor(mine.GetTeamId());
        else Debug.LogError("RegenerateTeamList,", "Can not find myTeam,_myTeamIndex=", _myTeamIndex);
    }

    private void Add(UnionCompetitionTeamInfo teamInfo)
    {
        var team = new UnionCompetitionModelTeam();
        team.SetMapModel(map);
        team.SetTeamRuntimeModel(frameSync);
        team.AnalyseServerData((int)teamInfo.PosIndex, teamInfo);
        _listTeams.Add(team);
    }
}
