namespace Tidewarden.Client;

/// <summary>The whole course, with all ships. It is opened with the model.</summary>
public sealed class UIUnionCompetitionMiniMapPanel : UIWin
{
    [Bound] private Button _closeBtn = null!;
    [Bound] private Rect _myShipTran = null!;
    [Bound] private UIUnionCompetitionMiniMapShip[] _otherShipTrans = [];
    [Bound] private float _miniMapRatio = 1;

    private UnionCompetitionModel? _competitionModel;
    private UnionCompetitionModelTeam? _teamModel;

    protected override void OnAwake() => _closeBtn.Clicked += OnClickCloseBtn;

    protected override void OnOpen(object? openParams)
    {
        Forget();
        Listeners.On(UnionCompetitionInnerEvents.PrepareToExit, CloseWithoutParam);
        if (openParams is not UnionCompetitionModel model) return;
        if (model.GetMyTeam() is not { } team)
        {
            Debug.Log("[UIUnionCompetitionMiniMapPanel] OnOpen _teamModel is null");
            return;
        }

        (_competitionModel, _teamModel) = (model, team);
        team.RuntimeInfoModel.OnRunTimeInfoChangedEvent += OnRunTimeInfoChanged;
        team.RuntimeInfoModel.TriggerInfoChangedListener(OnRunTimeInfoChanged);
        model.OnArenaInfoChangedEvent += OnArenaInfoChanged;
        OnArenaInfoChanged();
    }

    protected override void OnClose()
    {
        base.OnClose();
        Forget();
    }

    protected override void OnWinDestroy() => Forget();

    private void OnClickCloseBtn() => Close();

    private void Forget()
    {
        _teamModel?.RuntimeInfoModel.OnRunTimeInfoChangedEvent -= OnRunTimeInfoChanged;
        _competitionModel?.OnArenaInfoChangedEvent -= OnArenaInfoChanged;
        foreach (UIUnionCompetitionMiniMapShip ship in _otherShipTrans) ship.UnInit();
        (_competitionModel, _teamModel) = (null, null);
    }

    private void OnArenaInfoChanged() => UIUnionCompetitionMiniMap.FillSlots(_otherShipTrans, _competitionModel!.TeamsList);

    private void OnRunTimeInfoChanged(long x, long y, long rotation, long speed) =>
        _myShipTran.AnchoredPosition = UIUnionCompetitionMiniMapShip.PlaceOf(x, y) * _miniMapRatio;
}
