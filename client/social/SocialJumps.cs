namespace Tidewarden.Client;

/// <summary>The jumps to friends, invitations and rankings.</summary>
internal static class SocialJumps
{
    [Jump(JumpType.InviteReward)]
    private static IEnumerator ToInviteReward()
    {
        yield return null;
        if (ActivityCenterMgr.Instance.IsActivityShow(ActivityName.Invite)) yield return ToInviteInTaskPanel();
        else InviteMgr.Instance.OpenInvitePanel(ShareType.InviteShare);
    }

    [Jump(JumpType.TaskPanel)]
    [Jump(JumpType.WheelEvent)]
    private static IEnumerator ToTaskPanel() => UITaskCenter.Show();

    [Jump(JumpType.InviteInTaskPanel)]
    private static IEnumerator ToInviteInTaskPanel() => UITaskCenter.Show(new TaskCenterOpenParam(UITaskCenter.TabType.Invite));

    [Jump(JumpType.CallBack, Activity = ActivityName.CallBack)]
    private static IEnumerator ToCallBack() => UITaskCenter.Show(new TaskCenterOpenParam(UITaskCenter.TabType.Recall));

    [Jump(JumpType.SendEnergy)]
    private static IEnumerator ToSendEnergy() => UIMyFriends.Show();

    [Jump(JumpType.AddFriends)]
    private static IEnumerator ToAddFriends() => JumpInfoHelper.Open(WinID.UIMyNewFriends);

    [Jump(JumpType.RankList)]
    private static IEnumerator ToRankList() => JumpInfoHelper.Open(WinID.LeaderboardPanel, true);

    [Jump(JumpType.Recruitment, Activity = ActivityName.Recruitment)]
    private static void ToRecruitment() => RecruitmentMgr.Instance.ShowRecruit();

    [Jump(JumpType.BingoInvite, Activity = BingoInviteMgr.ActivityId)]
    private static IEnumerator ToBingoInvitePanel()
    {
        BingoInviteMgr.Instance.EnterBingoInvite();
        yield return null;
    }
}
