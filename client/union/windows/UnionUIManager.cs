namespace Tidewarden.Client;

/// <summary>
/// Puts the right window on the union's page, and closes the unions' dialogs when the player's union changes. It lives from its first use to
/// the logout.
/// </summary>
public sealed class UnionUIManager : Component
{
    private static UnionUIManager? s_instance;

    private readonly Listeners _listeners = new();

    /// <summary>The window that belongs on the page now.</summary>
    public static WinID PageWindow => UnionManager.Instance.IsHaveUnion ? WinID.UnionMainPanel : WinID.UINoUnionPanel;

    public static UnionUIManager GetInstance() => s_instance.Alive() ?? (s_instance = new Node("_UnionUIManager").Add<UnionUIManager>());

    /// <summary>
    /// A routine: puts the window for a member, or the one for whoever has no union, on the page. The player may join or be removed while it
    /// loads.
    /// </summary>
    public static IEnumerator ShowPage(object? tab = null)
    {
        WinID page;
        while (true)
        {
            page = PageWindow;

            // Whoever has joined or was removed while they play elsewhere goes on playing meanwhile.
            if (!UnionManager.IsPageSelected) yield return UIManager.Instance.LoadWinResource(page);
            yield return UIManager.Instance.CreateWin(page, showLoading: true);
            if (page == PageWindow) break;
            UIManager.Instance.GetWinInstance(page)?.Node.DestroyNow(); // one that is never opened would stay on the page
        }

        yield return UIManager.Instance.OpenWin(page, null, tab);
        UIManager.Instance.CloseWin(page == WinID.UnionMainPanel ? WinID.UINoUnionPanel : WinID.UnionMainPanel);
    }

    public void QuitUnion() => UIManager.Instance.CloseWin(WinID.UnionInfoPanel);

    /// <summary>To the union's page, once the boards have closed.</summary>
    public void OpenUnionFormRankPanel() => Run(Enter());

    protected override void Awake()
    {
        _listeners.On(EventNames.Logout, () => s_instance = null);
        _listeners.On(EventNames.OpenUnion, () => UIManager.Instance.CloseWin(WinID.UIUnionCreatePanel));
        _listeners.On(EventNames.CloseUnion, QuitUnion);
        _listeners.On(EventNames.UnionQuit, CloseOwnDialogs);
    }

    protected override void OnDestroy() => _listeners.Clear();

    /// <summary>They are about a union that is not the player's any more.</summary>
    private static void CloseOwnDialogs()
    {
        foreach (WinID id in (WinID[])[WinID.UnionMemberInfoPanel, WinID.UnionMessagePanel, WinID.UIUnionCreatePanel, WinID.UnionInfoPanel])
            UIManager.Instance.CloseWin(id);
    }

    private static IEnumerator Enter()
    {
        yield return Wait.Seconds(0.5f);
        UIManager.Instance.CloseWin(WinID.LeaderboardPanel);
        yield return Wait.Seconds(0.5f);
        yield return UnionManager.Instance.EnterUnion();
    }
}
