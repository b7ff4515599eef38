namespace Tidewarden.Client;

/// <summary>Shows a player the crew's window for the first time.</summary>
[Guide(GuideID.Recruitment)]
public sealed class RecruitmentGuide : ForceGuideBase
{
    private const int Welcome = 216;

    public RecruitmentGuide() : base(GuideID.Recruitment) => RecruitmentMgr.Instance.ReportFinishGuide();

    protected override IEnumerator MainGuide()
    {
        yield return base.MainGuide();
        yield return ShowDialogListOnMask(Welcome);
        yield return UIManager.Instance.OpenWin(WinID.UIRecruitment);
        yield return ShowFingerWithMask(GuideTargetID.RecruitmentBtn);
    }
}
