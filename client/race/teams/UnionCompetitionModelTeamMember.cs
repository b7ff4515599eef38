using pb;
using static pb.EnumUnionCompetitionMemberOperationResult;

namespace Tidewarden.Client;

public abstract class UnionCompetitionModelTeamMemberBase : ModelDataStorer
{
    private UnionCompetitionTeamMemberBaseInfo? _unionCompetitionTeamMemberBaseInfo;

    public void AnalyseServerData(UnionCompetitionTeamMemberBaseInfo? baseInfo) => _unionCompetitionTeamMemberBaseInfo = baseInfo;

    /// <summary>0 for nobody.</summary>
    public uint GetUid() => _unionCompetitionTeamMemberBaseInfo?.Uid ?? 0;

    public virtual void Destroy() => _unionCompetitionTeamMemberBaseInfo = null;
}

/// <summary>A place in a team's list of rowers. When the list changes it may come to hold somebody else.</summary>
public class UnionCompetitionModelTeamMember : UnionCompetitionModelTeamMemberBase
{
    private UnionCompetitionTeamMemberInfo? _unionCompetitionTeamMemberInfo;
    private EnumUnionCompetitionMemberOperationResult _lastOperationResult;

    public event Action? OnMemberModelChangedEvent;

    public event Action? OnMemberOperationResultChangedEvent;

    public event Action? OnMemberSideChangedEvent;

    public void AnalyseServerData(UnionCompetitionTeamMemberInfo? memberInfo)
    {
        if (memberInfo?.BaseInfo?.Uid != _unionCompetitionTeamMemberInfo?.BaseInfo?.Uid)
            _lastOperationResult = MemberOperationResultNone; // it was another's stroke
        _unionCompetitionTeamMemberInfo = memberInfo;
        AnalyseServerData(memberInfo?.BaseInfo);
        OnMemberModelChangedEvent?.Invoke();
    }

    public EnumUnionCompetitionShipSide GetSide() => _unionCompetitionTeamMemberInfo?.Side ?? default;

    public string GetMemberName() => _unionCompetitionTeamMemberInfo?.BaseInfo?.Name ?? "";

    public uint GetMemberUid() => _unionCompetitionTeamMemberInfo?.BaseInfo?.Uid ?? 0;

    /// <summary>Unlike <see cref="GetSide"/>, none for a place that names nobody.</summary>
    public EnumUnionCompetitionShipSide GetMemberSide() => _unionCompetitionTeamMemberInfo?.BaseInfo is null ? default : GetSide();

    public EnumUnionCompetitionMemberOperationResult GetMemberLastOperationResult() => _lastOperationResult;

    public void HandleUnionCompetitionSwitchSideNotify(UnionCompetitionSwitchSideNotify notify)
    {
        _unionCompetitionTeamMemberInfo?.Side = notify.Side;
        OnMemberSideChangedEvent?.Invoke();
    }

    public void HandleUnionCompetitionMemberOperationNotify(UnionCompetitionMemberOperationResult notifyResult) => SetResult(notifyResult.Result);

    public void HandleUnionCompetitionMemberOperationResult(bool correct) =>
        SetResult(correct ? MemberOperationResultCorrect : MemberOperationResultWrong);

    public void ResetOperationResult() => SetResult(MemberOperationResultNone);

    /// <summary>For a new round; nobody is told.</summary>
    public virtual void Reset() => _lastOperationResult = MemberOperationResultNone;

    public override void Destroy()
    {
        base.Destroy();
        _unionCompetitionTeamMemberInfo = null;
    }

    private void SetResult(EnumUnionCompetitionMemberOperationResult result)
    {
        _lastOperationResult = result;
        OnMemberOperationResultChangedEvent?.Invoke();
    }
}
