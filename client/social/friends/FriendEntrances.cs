namespace Tidewarden.Client;

/// <summary>The friends' entry of the menu.</summary>
public sealed class MenuFriendData() : MenuFunctionData(FunctionType.Friend, ReportEntranceClickModuleID.friend)
{
    private const int MostShown = 9;

    public override IEnumerator OnClick() => JumpInfoHelper.Jump(JumpType.SendEnergy);

    public override bool SetupNotice(Action<MenuFunctionNoticeInfo> handler)
    {
        int unseen = FriendMgr.Instance.NewApply;
        var notice = new MenuFunctionNoticeInfo(FriendMgr.Instance.NeedShowNotice, Math.Max(1, unseen), FriendSendEnergyMgr.Instance.NeedShowNotice);
        if (unseen > MostShown) notice.numNoticeString = "9+";
        handler(notice);
        return notice.isShowNumNotice || notice.isShowSpecialNotice;
    }
}

/// <summary>The friends as an activity, whose red dot is that of their window.</summary>
[ActivityRecord(ActivityName.Friend)]
public sealed class ActDataFriend : ActivityData
{
    public ActDataFriend(JsonNode? json) : base(json) =>
        (ReportModuleID, ClickModuleID) = (ReportSecondaryModuleID.friend, ReportEntranceClickModuleID.friend);

    public override bool IsShowNotice() => FriendSendEnergyMgr.Instance.NeedShowNotice || FriendMgr.Instance.NeedShowNotice;

    /// <summary>Lets the entrances and the menu's button look at their red dots again.</summary>
    internal static void RefreshNotice() => ActivityCenterMgr.Instance.RefreshActivityNotice(ActivityName.Friend);
}
