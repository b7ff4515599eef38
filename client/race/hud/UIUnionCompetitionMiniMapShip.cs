namespace Tidewarden.Client;

/// <summary>A team on a small map, which has a point for each map unit.</summary>
public sealed class UIUnionCompetitionMiniMapShip : Component
{
    [Bound] private Text? _teamNameText = null;

    private UnionCompetitionModelTeam? _teamModel;

    /// <summary>Where the name belongs beside its marker; names on the same side make room for each other.</summary>
    private Vector2 _namePlace;

    internal bool IsNamed => Node.Active && _teamNameText is { Value: not "" };
    internal bool IsNamedLeft => _namePlace.X < 0;

    /// <summary>How high on the map its name belongs.</summary>
    internal float NameLevel => Rect.AnchoredPosition.Y + _namePlace.Y;

    internal void PlaceName(float level) => _teamNameText!.Rect.AnchoredPosition = _namePlace + new Vector2(0, level - NameLevel);

    internal static Vector2 PlaceOf(long x, long y) =>
        new(Math.Abs((float)x / UnionCompetitionFrameConst.ValueAmplifyFactor), Math.Abs((float)y / UnionCompetitionFrameConst.ValueAmplifyFactor));

    public void Init(UnionCompetitionModelTeam teamModel)
    {
        UnInit();
        _teamModel = teamModel;
        teamModel.RuntimeInfoModel.OnRunTimeInfoChangedEvent += OnRunTimeInfoChanged;
        teamModel.RuntimeInfoModel.TriggerInfoChangedListener(OnRunTimeInfoChanged);

        // The player's ship has another marker, and needs no name.
        SetTeamNameText(teamModel.GetTeamId() == UnionData.Instance.MyData.UnionId ? "" : teamModel.GetTeamBaseInfo()?.TeamName ?? "");
    }

    public void UnInit()
    {
        _teamModel?.RuntimeInfoModel.OnRunTimeInfoChangedEvent -= OnRunTimeInfoChanged;
        _teamModel = null;
    }

    public void SetTeamNameText(string name) => _teamNameText?.Value = name;

    protected override void Awake()
    {
        if (_teamNameText is not null) _namePlace = _teamNameText.Rect.AnchoredPosition;
        if (_teamModel is null) SetTeamNameText("");
    }

    protected override void OnDestroy() => UnInit();

    private void OnRunTimeInfoChanged(long x, long y, long rotation, long speed) => Rect.AnchoredPosition = PlaceOf(x, y);
}
