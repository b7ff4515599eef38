namespace Tidewarden.Client;

/// <summary>What friends have for the player when the game starts.</summary>
internal static class SocialStartTasks
{
    [StartTask(StartStep.UnfinishedHelp)]
    private static void ResumeHelp(JsonNode? reply)
    {
        if (reply.HasKey("helpData")) GameStartTask.Queue(Help);
    }

    [StartTask(StartStep.FriendsSendEnergy)]
    private static void AutoShowFriendsSendEnergy()
    {
        FriendSendEnergyMgr gifts = FriendSendEnergyMgr.Instance;
        if (gifts.AutoPopIsOpen) GameStartTask.Queue(ShowGifts, () => GameStateMgr.Instance.ContentEnabled.Value && gifts.IsSpinsBack
            && gifts.SpinCanClaimIgnoreDailyLimited && gifts.MayPopAgainToday && gifts.IsReachIslandLimit && NavigationMgr.Instance.IsOnWheelPage);
    }

    private static IEnumerator ShowGifts()
    {
        FriendSendEnergyMgr.Instance.RecordPop();
        return UIMyFriends.Show();
    }

    private static IEnumerator Help()
    {
        JsonNode? reply = null;
        yield return FriendHelpMgr.Instance.TryRequestUnfinishOnLogin(answer => reply = answer);
        if (reply.GetRequestRet() != 0) yield break;
        FriendHelpMgr.Instance.ReadyForHelp(reply, reply.GetInt("multiple"));
        yield return UnfinishedRounds.Resume(WheelItemType.Help, CameraStatus.Help);
    }
}
