namespace Tidewarden.Client;

/// <summary>The player's conversation with the customer service.</summary>
public static class FeedbackPanel
{
    private static bool _noticeVisible;

    static FeedbackPanel() => World.Resetting += () => _noticeVisible = false;

    /// <summary>An answer has not been read.</summary>
    public static bool FeedbackNoticeVisible
    {
        get => _noticeVisible;
        set
        {
            if (_noticeVisible == value) return;
            _noticeVisible = value;
            EventCenter.Invoke(EventNames.UpdateNoticeNum);
        }
    }

    [Push("Feedback")]
    private static void OnAnswered() => FeedbackNoticeVisible = true;
}
