namespace Tidewarden.Client;

/// <summary>The time that an activity has left, in a text of its window.</summary>
internal static class ActivityCountDown
{
    /// <summary>A routine that ends with the activity. The text then says that it is over.</summary>
    public static IEnumerator Show(string activityId, Text text)
    {
        ActivityData activity = ActivityCenterMgr.Instance.GetActDataByID(activityId);
        yield return Ticker.Show(text, () => activity.IsActive ? activity.RemainTimeText : null);
        text.Value = activity.RemainTimeText;
    }

    /// <summary>A routine that ends with the activity, and at once for one without a countdown.</summary>
    /// <param name="format">The key of a text with one "{0}".</param>
    /// <param name="showsEnd">Whether the text is written once more when no time is left; else it keeps the last time before that.</param>
    public static IEnumerator Show(string activityId, Text text, string format, bool showsEnd)
    {
        ActivityData activity = ActivityCenterMgr.Instance.GetActDataByID(activityId);
        text.Node.SetActive(activity.IsShowLeftSecond);
        while (activity is { IsShowLeftSecond: true, LeftSecond: >= 0 })
        {
            bool hasEnded = activity.LeftSecond < 1;
            if (hasEnded) activity.RefreshStatus(isActiveStatusChange: true);
            if (hasEnded && !showsEnd) yield break;
            text.Value = Language.GetText(format, Utils.GetTimeStringDHM(activity.LeftSecond));
            yield return Ticker.NextSecond;
        }
    }
}
