namespace Tidewarden.Client;

/// <summary>Carries what should always surround the player's ship, like gulls and glints, along with it.</summary>
public sealed class UnionCompetitionSceneEffectController : Component
{
    [Bound] private Node _transContainerFollowShip = null!;

    private UnionCompetitionModel? _competitionModel;
    private UnionCompetitionSceneShipManager? _sceneShipManager;
    private Node? _targeTransform;

    public bool TargetFollowEnabled { get; set; } = true;

    /// <summary>A routine.</summary>
    public IEnumerator Initialize(
        UnionCompetitionModel competitionModel, UnionCompetitionSceneShipManager sceneShipManager, Action<bool>? onInitializeResult)
    {
        _competitionModel = competitionModel;
        _sceneShipManager = sceneShipManager;
        sceneShipManager.OnShipChangedEvent += OnShipChanged;
        onInitializeResult?.Invoke(ResetFollowTeamTarget() is not null);
        yield break;
    }

    public UnionCompetitionSceneShip? ResetFollowTeamTarget()
    {
        UnionCompetitionSceneShip? ship = _sceneShipManager?.GetShipTeam(_competitionModel?.GetMyTeamId() ?? 0);
        if (ship is not null) FollowTarget(ship.Node);
        return ship;
    }

    public void FollowTarget(Node target) => _targeTransform = target;

    internal void Follow()
    {
        if (TargetFollowEnabled && _targeTransform.Alive() is { } target)
            _transContainerFollowShip.Position = target.Position;
    }

    protected override void OnDestroy() => _sceneShipManager?.OnShipChangedEvent -= OnShipChanged;

    private void OnShipChanged() => ResetFollowTeamTarget();
}
