namespace Tidewarden.Client;

/// <summary>The invitation bingo.</summary>
public sealed class BingoInviteMgr : ComponentSingleton<BingoInviteMgr>
{
    public const string ActivityId = "bingoInvite";

    /// <summary>Those who have joined on the player's invitation.</summary>
    public HashSet<int> InvitedUids { get; } = [];

    public void EnterBingoInvite() => CoroutineProxy.Start(UIManager.Instance.OpenWin(WinID.UIBingoInviteMainPanel));

    [Push("Action", Type = "bingoInvite")]
    private static void WebSocketMessage(JsonObject push)
    {
        if (!ActivityCenterMgr.Instance.IsActivityShow(ActivityId)) return;
        Instance.InvitedUids.Add(push.GetInt("fuid"));
        ActivityCenterMgr.Instance.RefreshActivityNotice(ActivityId);
    }
}
