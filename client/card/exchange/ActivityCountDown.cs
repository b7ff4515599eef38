namespace Tidewarden.Client;

/// <summary>The time that an activity has left, in a text of its window.</summary>
internal static class ActivityCountDown
{
    /// <summary>A routine that ends with the activity, and at once for one without a countdown.</summary>
    /// <param name="format">The key of a text with one "{0}".</param>
    public static IEnumerator Show(string activityId, Text text, string format)
    {
        ActivityData activity = ActivityCenterMgr.Instance.GetActDataByID(activityId);
        text.Node.SetActive(activity.IsShowLeftSecond);
        while (activity is { IsShowLeftSecond: true, LeftSecond: >= 0 })
        {
            text.Value = Language.GetText(format, Utils.GetTimeStringDHM(activity.LeftSecond));
            if (activity.LeftSecond < 1) activity.RefreshStatus(isActiveStatusChange: true);
            yield return Yielders.GetWaitForSeconds(1);
        }
    }
}
