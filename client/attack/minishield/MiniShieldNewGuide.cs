using static Tidewarden.Client.MiniShieldGuideData;

namespace Tidewarden.Client;

/// <summary>Follows the player with a finger from the mini shield's button to the building, and never stands in the way.</summary>
[Guide(GuideID.MiniShield)]
public sealed class MiniShieldNewGuide() : OptionalGuideBase(GuideID.MiniShield)
{
    public const int MAX_GUIDE_LIMIT = 2;

    private bool _guideing;

    private static MiniShieldGuideData Data => GuideData.Instance.MiniShieldData;

    /// <summary>The player has a mini shield, and something to put it on.</summary>
    private static bool HasUse => Global.userData.MiniShield.Value >= 1 && !Global.userData.IsOnNoviceGuide && BuildMgr.Instance.HaveBuildings;

    private static Steps StepOnScreen =>
        UIManager.Instance.IsWinShowing(WinID.UIUseMiniShield) ? Steps.Confirm
        : UIBuild.IsMiniShieldMaskActive ? Steps.Building
        : UIManager.Instance.IsWinShowing(WinID.UIUseMiniShieldTips) ? Steps.Tips
        : Steps.Button;

    public override void Exit()
    {
        base.Exit();
        _guideing = false;
    }

    protected internal override void Update()
    {
        base.Update();
        if (!_guideing) return;
        if (!HasUse)
        {
            Data.Step = Steps.None;
            _guideing = false;
        }
        else
        {
            Steps step = StepOnScreen;
            if (step != Data.Step) Enter(step);
        }

        if (!_guideing || !CanGuideFinish) return;
        _guideing = false;
        GuideFinish();
    }

    protected override bool IsPause() => !NavigationMgr.Instance.IsOnBuildPage;

    protected override IEnumerator MainGuide()
    {
        yield return base.MainGuide();
        if (HasUse && UserPrefs.GetInt(PrefsKeys.GuideMiniShieldCount) < MAX_GUIDE_LIMIT)
        {
            UserPrefs.SetInt(PrefsKeys.GuideMiniShieldCount, UserPrefs.GetInt(PrefsKeys.GuideMiniShieldCount) + 1);
            Data.Step = Steps.None;
            _guideing = true;
            while (_guideing) yield return null;
            SetMaskActive(true);
        }

        Exit();
    }

    private void Enter(Steps step)
    {
        Data.Step = step;
        bool hasTarget = true;
        if (step == Steps.Building) UIBuild.SetMiniShieldGuideBuilgingTarget(out hasTarget);
        if (step == Steps.Tips && UIManager.Instance.GetWinInstance<UIUseMiniShieldTips>(WinID.UIUseMiniShieldTips) is { } tips)
            GuideMgr.Instance.SetTarget(GuideTargetID.MiniShieldTipsConfirm, tips.UseShieldRect.Node);
        if (!hasTarget) return;

        SetMaskActive(false);
        ShowFingerOutMaskSyn(step switch
        {
            Steps.Building => GuideTargetID.MiniShieldGuideBuilging,
            Steps.Confirm => GuideTargetID.ConfirmUseMiniShield,
            Steps.Tips => GuideTargetID.MiniShieldTipsConfirm,
            _ => GuideTargetID.MiniShieldRectBtn,
        });
    }
}
