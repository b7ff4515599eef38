namespace Tidewarden.Client;

/// <summary>The player's conversation with the customer service.</summary>
public static class FeedbackPanel
{
    private static bool s_noticeVisible;

    static FeedbackPanel() => World.Resetting += () => s_noticeVisible = false;

    /// <summary>An answer has not been read.</summary>
    public static bool FeedbackNoticeVisible
    {
        get => s_noticeVisible;
        set
        {
            if (s_noticeVisible == value) return;
            s_noticeVisible = value;
            EventCenter.Invoke(EventNames.UpdateNoticeNum);
        }
    }

    [Push("Feedback")]
    private static void OnAnswered() => FeedbackNoticeVisible = true;
}
