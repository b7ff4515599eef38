namespace Tidewarden.Client;

/// <summary>The cash-out event.</summary>
public sealed class EarningOnlineMgr : ComponentSingleton<EarningOnlineMgr>
{
    /// <summary>The customer service has answered.</summary>
    public bool hasNewFeedback;

    /// <summary>How the audit of each withdrawal stands, by its id.</summary>
    public Dictionary<int, int> AuditStatus { get; } = [];

    [Push("earningOnline")]
    private static void OnWebSocketNewFeedback()
    {
        Instance.hasNewFeedback = true;
        ActivityCenterMgr.Instance.RefreshActivityNotice(ActivityName.EarningOnline);
    }

    [Push("earningOnlineChange")]
    private static void OnWebSocketWithdrawSucc(JsonObject push)
    {
        Instance.AuditStatus[push.GetInt("id")] = push.GetInt("AuditStatus");
        EventCenter.Invoke(EventNames.EarningOnlineApplySucc);
    }
}
