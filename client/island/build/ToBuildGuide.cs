namespace Tidewarden.Client;

/// <summary>Leads an idle player whose coins would buy something to the build page.</summary>
[Guide(GuideID.ToBuild)]
public sealed class ToBuildGuide() : IdlePlayerGuide(GuideID.ToBuild)
{
    protected override IEnumerator MainGuide()
    {
        Listeners.On(EventNames.OnButtonClick, Exit);
        if (!NavigationMgr.Instance.IsOnAssignPageByPageIndex((int)NavigationPageIndex.Build))
            yield return SwipeUntil(static () => NavigationMgr.Instance.IsOnBuildPage, isLeft: true);
        UIBuild.SetBuildButtonTarget();
        yield return ShowFingerOutMask(GuideTargetID.BuildButton);
        Exit();
    }
}
