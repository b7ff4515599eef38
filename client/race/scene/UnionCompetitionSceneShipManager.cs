namespace Tidewarden.Client;

/// <summary>A ship for each team of the race.</summary>
public sealed class UnionCompetitionSceneShipManager : Component
{
    private const int PoolSize = 15;
    private const float PoorNetworkCheckSeconds = 3;

    /// <summary>Checks from one tip to the next.</summary>
    private const int PoorNetworkTipsEvery = 3;

    [Bound] private Node _objShipTemplate = null!;
    [Bound] private Node _transShipInstanceRoot = null!;

    private readonly Dictionary<uint, UnionCompetitionSceneShip> _dicShips = [];
    private UnionCompetitionModel? _competitionModel;
    private ObjectPool _shipPool = null!;
    private UnionCompetitionSceneShip? _myTeamShip;
    private int _poorNetworkChecks;
    private RaceWay? _way;

    /// <summary>Ships have come or gone, or another one is the player's.</summary>
    public event Action? OnShipChangedEvent;

    /// <summary>The player's own ship has crossed, and is drawn where it did.</summary>
    public event Action? OnReachFinishLineEvent;

    /// <summary>The player's own ship has run into the course's edge, which turns it round.</summary>
    public event Action? OnMyShipCollideEvent;

    /// <summary>Where the scene has the course's corner, so that its middle lies at x 0.</summary>
    internal static Vector3 RootOf(UnionCompetitionModelMap map) =>
        new(((float)map.CellLength - map.TotalWidth) / 2 * UnionCompetitionFrameConst.PosRationX, 0, 0);

    /// <summary>A routine.</summary>
    public IEnumerator Initialize(UnionCompetitionModel competitionModel, UnionCompetitionModelMap mapModel, Action<bool>? onInitializeResult)
    {
        _competitionModel = competitionModel;
        _transShipInstanceRoot.LocalPosition = RootOf(mapModel);
        competitionModel.OnArenaInfoChangedEvent += OnArenaInfoChanged;
        competitionModel.OnReachFinishLineEvent += OnReachFinishLine;
        competitionModel.FrameSync.OnTeamCollide += OnTeamCollide;
        ShowTeams(competitionModel);
        onInitializeResult?.Invoke(true);
        yield break;
    }

    public UnionCompetitionSceneShip? GetShipTeam(uint teamId) => _dicShips.GetValueOrDefault(teamId);

    public void LoopMemberShipDo(Action<uint, UnionCompetitionSceneShip> action)
    {
        foreach ((uint teamId, UnionCompetitionSceneShip ship) in _dicShips) action(teamId, ship);
    }

    protected override void Awake()
    {
        _objShipTemplate.SetActive(false);
        _shipPool = new ObjectPool(_objShipTemplate, PoolSize, autoRecycle: false);
        Every(PoorNetworkCheckSeconds, PoorNetworkCheckSeconds, CheckSimulating);
    }

    protected override void OnDestroy()
    {
        _competitionModel?.OnArenaInfoChangedEvent -= OnArenaInfoChanged;
        _competitionModel?.OnReachFinishLineEvent -= OnReachFinishLine;
        _competitionModel?.FrameSync.OnTeamCollide -= OnTeamCollide;
        _shipPool?.Destroy();
    }

    private void OnArenaInfoChanged()
    {
        UnionCompetitionModel model = _competitionModel!;
        foreach (uint gone in _dicShips.Keys.Where(id => model.GetTeam(id) is null).ToArray())
        {
            _dicShips.Remove(gone, out UnionCompetitionSceneShip? ship);
            ship!.SetTeamModel(null, isMyTeam: false);
            _shipPool.Recycle(ship.Node);
        }

        ShowTeams(model);
        OnShipChangedEvent?.Invoke();
    }

    private void ShowTeams(UnionCompetitionModel model)
    {
        foreach ((int place, UnionCompetitionModelTeam team) in model.TeamsList.Index())
        {
            uint id = team.GetTeamId();
            if (!_dicShips.TryGetValue(id, out UnionCompetitionSceneShip? ship)) _dicShips[id] = ship = Create(id);
            ship.SetSailColor(place);
            ship.SetTeamModel(team, team == model.GetMyTeam());
            ship.Show();
        }

        _myTeamShip = GetShipTeam(model.GetMyTeamId());
    }

    private UnionCompetitionSceneShip Create(uint teamId)
    {
        Node node = _shipPool.Retrive();
        node.Name = "Ship#" + teamId;
        MapUtil.ResetParentAndTransformToRaw(node, _transShipInstanceRoot);
        node.SetActive(true);
        return node.Require<UnionCompetitionSceneShip>();
    }

    private void OnTeamCollide(uint teamId, uint frameIndex)
    {
        // Whoever comes late sees where the ships are, not all that has happened to them.
        UnionCompetitionModel model = _competitionModel!;
        if (model.FrameSync.IsCatchingUp || GetShipTeam(teamId) is not { } ship) return;
        ship.Bump();
        if (ship != _myTeamShip || model.GetMyTeam()?.RuntimeInfoModel.ReachFinishLine() == true) return;
        _way ??= new RaceWay(model.MapModel);
        ship.ShowWay(_way);
        OnMyShipCollideEvent?.Invoke();
    }

    private void OnReachFinishLine()
    {
        _myTeamShip?.PerformPosFollowImmediate();
        OnReachFinishLineEvent?.Invoke();
    }

    private void CheckSimulating()
    {
        if (_myTeamShip is not { } ship || !ship.IsSynchronizing() || ship.IsSimulating()) return;
        if (_poorNetworkChecks % PoorNetworkTipsEvery == 0) TopTip.Show(Language.GetText("UnionCompetition.PoorNetwork"));
        _poorNetworkChecks++;
    }
}
