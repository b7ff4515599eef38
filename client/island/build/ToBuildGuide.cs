namespace Tidewarden.Client;

/// <summary>Leads an idle player whose coins would buy something to the build page. Any press ends it.</summary>
[Guide(GuideID.ToBuild)]
public sealed class ToBuildGuide() : OptionalGuideBase(GuideID.ToBuild)
{
    private bool _isSwiping;

    protected internal override void OnExitDone()
    {
        base.OnExitDone();
        GameGeneralMiniLogicMgr.Instance.CheckIdleGuide(GameStateMgr.Instance.ContentEnabled);
    }

    protected override IEnumerator MainGuide()
    {
        Listeners.On(EventNames.OnButtonClick, Exit);
        if (!NavigationMgr.Instance.IsOnAssignPageByPageIndex((int)NavigationPageIndex.Build))
        {
            _isSwiping = true;
            yield return ShowSwipe(isLeft: true, isMask: false);
            while (!NavigationMgr.Instance.IsOnBuildPage) yield return null;
            _isSwiping = false;
        }

        UIBuild.SetBuildButtonTarget();
        yield return ShowFingerOutMask(GuideTargetID.BuildButton);
        Exit();
    }

    protected override bool IsPause() => !_isSwiping && !GameStateMgr.Instance.ContentEnabled;
}
