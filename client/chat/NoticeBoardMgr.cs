namespace Tidewarden.Client;

/// <summary>The notice board.</summary>
public sealed class NoticeBoardMgr : ComponentSingleton<NoticeBoardMgr>
{
    /// <summary>The board holds something that the player has not seen.</summary>
    public bool HasNews { get; internal set; }

    [StartTask(StartStep.NoticeBoard)]
    private static void AutoShow()
    {
        if (Instance.HasNews) GameStartTask.QueueWindow(WinID.UINoticeBoard);
    }
}
