namespace Tidewarden.Client;

/// <summary>Leads to the skins when they have opened, and then shows the gift that came with them.</summary>
[Guide(GuideID.SkinSystem)]
public sealed class SkinSystemGuide() : ForceGuideBase(GuideID.SkinSystem)
{
    private static RewardDisplayInfo? s_reward;

    static SkinSystemGuide() => LoginEnd.Happened += () => s_reward = null;

    /// <summary>Takes the reply to unlocking the skins, with its gift.</summary>
    public static void SetUnlockResult(JsonNode? reply)
    {
        s_reward = new RewardDisplayInfo(reply);

        // The lesson leads to the skins first, where these stamps can be spent already.
        s_reward.ModifyPropertyWithoutShow();
        Global.userData.SkinStamp.ResumeValueOnShow();
    }

    public override void Exit()
    {
        base.Exit();
        HandOver();
    }

    protected override void OnLetGo() => HandOver();

    protected override IEnumerator MainGuide()
    {
        yield return base.MainGuide();

        // Whoever has spent the stamps by then is not given them once more.
        Listeners.On<WearSkinEventData>(EventNames.RefreshSkinStatus, static change =>
        {
            if (change.IsBuy) s_reward = null;
        });
        yield return ShowFingerWithMask(GuideTargetID.ActivitySkinSystemBtn);
        SetMaskActive(false);
        yield return null;
        while (GameStateMgr.Instance.LoadingActive || UIManager.Instance.IsWinOpened(WinID.UIWheelSkinSelector)) yield return null;
        ReportFinished();
        if (TakeGift() is { } gift) yield return gift.Display().WaitForComplete();
    }

    /// <summary>Shows the gift of a guide that has ended early, as the server has given it already. It waits until the player is not busy.</summary>
    private static void HandOver()
    {
        if (TakeGift() is { } gift)
            new GameTask(() => gift.Display().WaitForComplete(), TaskPredicate.IsQuiet).Invoke();
    }

    private static RewardDisplayInfo? TakeGift()
    {
        RewardDisplayInfo? gift = s_reward;
        s_reward = null;
        return gift;
    }
}
