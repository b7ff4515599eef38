namespace Tidewarden.Client;

/// <summary>Leads to the skins when they have opened, and then shows the gift that came with them.</summary>
[Guide(GuideID.SkinSystem)]
public sealed class SkinSystemGuide() : ForceGuideBase(GuideID.SkinSystem)
{
    private static RewardDisplayInfo? s_reward;

    /// <summary>Takes the reply to unlocking the skins, with its gift.</summary>
    public static void SetUnlockResult(JsonNode? reply) => s_reward = new RewardDisplayInfo(reply);

    public override void Exit()
    {
        base.Exit();
        EventCenter.Invoke(EventNames.FucUnlockGuideComplete);
    }

    protected override IEnumerator MainGuide()
    {
        yield return base.MainGuide();
        yield return ShowFingerWithMask(GuideTargetID.ActivitySkinSystemBtn);
        SetMaskActive(false);
        yield return null;
        while (GameStateMgr.Instance.LoadingActive || UIManager.Instance.IsWinOpened(WinID.UIWheelSkinSelector)) yield return null;
        if (s_reward is not { } reward) yield break;
        s_reward = null;
        yield return reward.Display().WaitForComplete();
    }
}
