namespace Tidewarden.Client;

/// <summary>Recruiting new players.</summary>
public sealed class RecruitmentMgr : ComponentSingleton<RecruitmentMgr>
{
    /// <summary>A routine: shows what a recruited friend added to a win.</summary>
    public IEnumerator ParaseEarnings(JsonNode? buff, float showSeconds)
    {
        yield break;
    }

    public void ShowRecruit() => CoroutineProxy.Start(UIManager.Instance.OpenWin(WinID.UIRecruitment));

    [Push("recruitment")]
    private static void ReceiveRecruit() => ActivityCenterMgr.Instance.RefreshActivityNotice("recruitment");
}
