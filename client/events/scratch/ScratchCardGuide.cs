namespace Tidewarden.Client;

/// <summary>A finger points at a field that can be scratched. It goes when a field has been scratched or another window is in front.</summary>
[Guide(GuideID.ScratchCard)]
public sealed class ScratchCardGuide : OptionalGuideBase
{
    private GuideTarget? _target;

    public ScratchCardGuide() : base(GuideID.ScratchCard) => ScratchCardMgr.Instance.isPlayingGuide = true;

    public override void Exit()
    {
        base.Exit();
        ScratchCardMgr.Instance?.isPlayingGuide = false;
    }

    protected override IEnumerator MainGuide()
    {
        yield return base.MainGuide();
        yield return Wait.EndOfFrame;
        _target = GuideMgr.Instance.GetTarget(GuideTargetID.ScratchCardItem);
        SetMaskActive(false);
        ShowFingerOutMaskSyn(GuideTargetID.ScratchCardItem);
    }

    protected override bool IsPause()
    {
        _target ??= GuideMgr.Instance.GetTarget(GuideTargetID.ScratchCardItem);
        return _target?.transform.Alive() is not { ActiveInTree: true } || !ScratchCardMgr.Instance.CanShowGuide();
    }
}
