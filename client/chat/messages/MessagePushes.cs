namespace Tidewarden.Client;

/// <summary>Something new lies in the message center, or something does no more.</summary>
internal static class MessagePushes
{
    private const int FriendCameBack = (int)MessageDataType.RecallReward, FriendJoined = (int)MessageDataType.InviteActionReward;

    [Push("NewMessage")]
    private static void OnNewMessage(JsonObject push)
    {
        MessageCenterMgr messages = MessageCenterMgr.Instance;
        int kind = push.GetInt("userMsgType");
        if (kind == MailData.MailType)
        {
            messages.canHandleMailCount++;
        }
        else if (kind != FriendCameBack || ActivityCenterMgr.Instance.IsActivityShow(ActivityName.CallBack))
        {
            if (kind == FriendCameBack) RecallMgr.Instance.ResetData();
            if (kind == FriendJoined) InviteMgr.Instance.RenewSteps();
            messages.systemRewardCount++;
        }

        EventCenter.Invoke(EventNames.UpdateNoticeNum);
        if (push.GetString("type") == "regReward") CoroutineProxy.Start(UIInform.Show(new InformDataEnergyGift()));
    }

    [Push("MessageGone")]
    private static IEnumerator OnMessageGone() => MessageCenterMgr.Instance.RequestData(auto: true);
}
