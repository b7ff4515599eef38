namespace Tidewarden.Client;

/// <summary>What happened to the player while they were away.</summary>
public sealed class MessageCenterMgr : ComponentSingleton<MessageCenterMgr>
{
    /// <summary>Messages whose reward waits, and mails that are unread or hold one. Who changes them raises "UpdateNoticeNum".</summary>
    public int systemRewardCount, canHandleMailCount;

    /// <summary>Mails alone never open the window.</summary>
    [StartTask(StartStep.MessageCenter)]
    private static void ShowAuto()
    {
        if (Instance.systemRewardCount > 0) GameStartTask.QueueWindow(WinID.UIMessageCenter);
    }
}
