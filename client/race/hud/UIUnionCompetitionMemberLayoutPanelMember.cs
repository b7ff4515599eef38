using static pb.EnumUnionCompetitionMemberOperationResult;

namespace Tidewarden.Client;

/// <summary>One rower: a name, and the mark of the last answer.</summary>
public sealed class UIUnionCompetitionMemberLayoutPanelMember : Component
{
    [Bound] private Text _textMemberName = null!;
    [Bound] private Node _objCorrectIndicator = null!, _objWrongIndicator = null!;
    [Bound] private Color _normalColor = Color.White;
    [Bound] private Color _myColor = new(0.3647059f, 0.99607843f, 0.047058824f, 1);

    private UnionCompetitionModelTeamMember? _memberModel;

    public void RefreshData(UnionCompetitionModelTeamMember memberModel)
    {
        Forget();
        _memberModel = memberModel;
        memberModel.OnMemberModelChangedEvent += RefreshUI;
        memberModel.OnMemberOperationResultChangedEvent += RefreshMarks;
        RefreshUI();
    }

    public void RefreshUI()
    {
        _textMemberName.Node.Require<EllipsisOnOverflowText>().text = _memberModel?.GetMemberName() ?? "";
        _textMemberName.Color = _memberModel?.GetMemberUid() == Global.userData.uid ? _myColor : _normalColor;
        RefreshMarks();
    }

    public pb.EnumUnionCompetitionMemberOperationResult GetMemberLastOperationResult() => _memberModel?.GetMemberLastOperationResult() ?? default;

    public void Reset() => ShowMarks(MemberOperationResultNone);

    protected override void Awake() => Reset();

    protected override void OnDestroy() => Forget();

    private void Forget()
    {
        _memberModel?.OnMemberModelChangedEvent -= RefreshUI;
        _memberModel?.OnMemberOperationResultChangedEvent -= RefreshMarks;
    }

    private void RefreshMarks() => ShowMarks(GetMemberLastOperationResult());

    private void ShowMarks(pb.EnumUnionCompetitionMemberOperationResult result)
    {
        _objCorrectIndicator.SetActive(result == MemberOperationResultCorrect);
        _objWrongIndicator.SetActive(result == MemberOperationResultWrong);
    }
}
