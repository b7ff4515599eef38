namespace Tidewarden.Client;

/// <summary>Something new lies in the message center.</summary>
internal static class MessagePushes
{
    private const int Mail = 800;
    private const int FriendCameBack = 104;

    [Push("NewMessage")]
    private static void OnNewMessage(JsonObject push)
    {
        MessageCenterMgr messages = MessageCenterMgr.Instance;
        int kind = push.GetInt("userMsgType");
        if (kind == Mail)
        {
            messages.canHandleMailCount++;
        }
        else if (kind != FriendCameBack || ActivityCenterMgr.Instance.IsActivityShow(ActivityName.CallBack))
        {
            if (kind == FriendCameBack) RecallMgr.Instance.ResetData();
            messages.systemRewardCount++;
        }

        EventCenter.Invoke(EventNames.UpdateNoticeNum);
        if (push.GetString("type") == "regReward") CoroutineProxy.Start(UIInform.Show(new InformDataEnergyGift()));
    }
}
