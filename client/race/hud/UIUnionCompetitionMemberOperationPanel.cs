using pb;
using static pb.EnumUnionCompetitionCaptainCommand;
using static pb.EnumUnionCompetitionMemberOperation;
using static pb.EnumUnionCompetitionMemberOperationResult;
using static pb.EnumUnionCompetitionRoundScheduleType;
using static pb.EnumUnionCompetitionShipSide;

namespace Tidewarden.Client;

/// <summary>The two answers of a rower. The expected outcome shows at once; if the server does not confirm it, the rower may press again.</summary>
public sealed class UIUnionCompetitionMemberOperationPanel : Component
{
    private const float ConfirmSeconds = 1.5f;
    private const string OutcomeCheck = nameof(CheckOnOprTimeout);

    [Bound] private Node _objButtonsRoot = null!;
    [Bound] private UIUnionCompetitionMemberOperationButton _oprBtnLeft = null!, _oprBtnRight = null!;

    private UnionCompetitionModelTeam? _teamModel;
    private UnionCompetitionModel? _competitionModel;
    private UIUnionCompetitionMemberOperationButton[] _listCmdButtons = [];
    private UnionCompetitionModelTeamMember? _memberOfMe;

    /// <summary>The press for the present order.</summary>
    private EnumUnionCompetitionMemberOperation _lastOperation;
    private EnumUnionCompetitionMemberOperationResult _receivedOperationResult, _wantOperationResult;
    private bool _operateEnable = true;
    private bool _reachFinishLine;

    private bool IsRoundRunning => _competitionModel?.ProcessInfo.GetCompetitionRoundScheduleType() == CompetitionRoundScheduleTypeRunning;

    /// <summary>The button of the ordered side.</summary>
    public static EnumUnionCompetitionMemberOperation CorrectOperation(EnumUnionCompetitionCaptainCommand command) => command switch
    {
        CaptainCommandSpeedUpLeft or CaptainCommandTurnLeft => MemberOperationLeftButton,
        CaptainCommandSpeedUpRight or CaptainCommandTurnRight => MemberOperationRightButton,
        _ => MemberOperationNone,
    };

    public static EnumUnionCompetitionMemberOperationResult ExpectedResult(
        EnumUnionCompetitionMemberOperation pressed, EnumUnionCompetitionCaptainCommand command, EnumUnionCompetitionShipSide side)
    {
        EnumUnionCompetitionMemberOperation ofSide = side switch
        {
            ShipSideLeft => MemberOperationLeftButton,
            ShipSideRight => MemberOperationRightButton,
            _ => MemberOperationNone,
        };
        return pressed == CorrectOperation(command) && pressed == ofSide ? MemberOperationResultCorrect : MemberOperationResultWrong;
    }

    /// <summary>A routine.</summary>
    public IEnumerator Initialize(UnionCompetitionModel competitionModel, UnionCompetitionModelTeam? teamModel, Action<bool>? onInitializeResult)
    {
        _competitionModel = competitionModel;
        competitionModel.ProcessInfo.OnRoundProcessInfoChangedEvent += OnRoundProcessInfoChanged;
        ResetTeamModel(teamModel);
        competitionModel.OnArenaInfoChangedEvent += FindMemberOfMe;
        competitionModel.OnReachFinishLineEvent += OnReachFinishLine;
        FindMemberOfMe();
        OnRoundProcessInfoChanged();
        onInitializeResult?.Invoke(true);
        yield break;
    }

    public void ResetTeamModel(UnionCompetitionModelTeam? teamModel)
    {
        Forget();
        _teamModel = teamModel;
        if (teamModel is null) return;
        teamModel.OnCaptainChangedEvent += RefreshVisibility;
        teamModel.OnTeamMemberChangedEvent += FindMemberOfMe;
        teamModel.CaptainModel.OnCaptainCommandChangedEvent += Unlock;
        Unlock();
    }

    /// <summary>For a new round.</summary>
    public void Reset()
    {
        Unlock();
        FindMemberOfMe();
        OnRoundProcessInfoChanged();
    }

    protected override void Awake()
    {
        _listCmdButtons = [_oprBtnLeft, _oprBtnRight];
        _oprBtnLeft.SetMemberOperation(MemberOperationLeftButton);
        _oprBtnRight.SetMemberOperation(MemberOperationRightButton);
        foreach (UIUnionCompetitionMemberOperationButton button in _listCmdButtons)
            button.OnButtonClick += OnButtonClick;
    }

    protected override void OnDestroy()
    {
        Forget();
        _memberOfMe?.OnMemberOperationResultChangedEvent -= OnResultChanged;
        _competitionModel?.ProcessInfo.OnRoundProcessInfoChangedEvent -= OnRoundProcessInfoChanged;
        _competitionModel?.OnArenaInfoChangedEvent -= FindMemberOfMe;
        _competitionModel?.OnReachFinishLineEvent -= OnReachFinishLine;
    }

    private void Forget()
    {
        _teamModel?.OnCaptainChangedEvent -= RefreshVisibility;
        _teamModel?.OnTeamMemberChangedEvent -= FindMemberOfMe;
        _teamModel?.CaptainModel.OnCaptainCommandChangedEvent -= Unlock;
    }

    private void FindMemberOfMe()
    {
        _memberOfMe?.OnMemberOperationResultChangedEvent -= OnResultChanged;
        _memberOfMe = _competitionModel?.GetMyTeam()?.GetTeamMember((uint)Global.userData.uid);
        _memberOfMe?.OnMemberOperationResultChangedEvent += OnResultChanged;
    }

    private void OnResultChanged() => _receivedOperationResult = _memberOfMe?.GetMemberLastOperationResult() ?? default;

    private void OnRoundProcessInfoChanged()
    {
        _reachFinishLine = false;
        RefreshVisibility();
    }

    private void OnReachFinishLine()
    {
        _reachFinishLine = true;
        RefreshVisibility();
    }

    private void RefreshVisibility()
    {
        bool canRow = IsRoundRunning && !_reachFinishLine;
        _objButtonsRoot.SetActive(canRow && !UnionCompetitionUtil.IsMeCaptain(_teamModel));
        foreach (UIUnionCompetitionMemberOperationButton button in _listCmdButtons) button.SetOperationEnable(canRow);
    }

    private void OnButtonClick(UIUnionCompetitionMemberOperationButton button)
    {
        if (!IsRoundRunning)
        {
            TopTip.Show(Language.GetText("UnionCompetition.GameNotStartedTips"));
            button.PlayClickAnimation();
            return;
        }

        if (!_operateEnable) return;
        _operateEnable = false;
        if (_lastOperation == MemberOperationNone) _lastOperation = button.GetMemberOperation();
        button.ProcessButtonClick();
        CheckButtonState();
        _receivedOperationResult = MemberOperationResultNone;
        CancelCalls(OutcomeCheck);
        if (_wantOperationResult != MemberOperationResultNone) After(ConfirmSeconds, CheckOnOprTimeout, OutcomeCheck);
        button.PlayClickAnimation();
    }

    private void CheckButtonState()
    {
        EnumUnionCompetitionCaptainCommand command = _teamModel?.CaptainModel.GetLastCaptainCommand() ?? default;
        if (command == CaptainCommandNone || _lastOperation == MemberOperationNone)
        {
            foreach (UIUnionCompetitionMemberOperationButton button in _listCmdButtons)
            {
                button.ClearOperationResult();
                button.SetOperationEnable(IsRoundRunning);
            }

            return;
        }

        _wantOperationResult = ExpectedResult(_lastOperation, command, _memberOfMe?.GetMemberSide() ?? default);
        foreach (UIUnionCompetitionMemberOperationButton button in _listCmdButtons)
        {
            button.SetMemberOperationResult(button.GetMemberOperation() == _lastOperation ? _wantOperationResult : MemberOperationResultNone);
            button.SetOperationEnable(false);
        }
    }

    private void CheckOnOprTimeout()
    {
        if (_receivedOperationResult == MemberOperationResultNone || _receivedOperationResult != _wantOperationResult)
            Unlock();
        _receivedOperationResult = MemberOperationResultNone;
        _wantOperationResult = MemberOperationResultNone;
    }

    private void Unlock()
    {
        _lastOperation = MemberOperationNone;
        _operateEnable = true;
        CheckButtonState();
    }
}
