namespace Tidewarden.Client;

/// <summary>Calling back friends who stopped playing.</summary>
public sealed class RecallMgr : ComponentSingleton<RecallMgr>
{
    /// <summary>The stage boxes have played their hint since the task center was opened.</summary>
    public bool HasShowBoxAnimation { get; set; }

    /// <summary>A friend has come back: what was known of the activity is out of date.</summary>
    public void ResetData() => ActivityCenterMgr.Instance.RefreshActivityNotice("callBack");
}
