namespace Tidewarden.Client;

/// <summary>Closes the unions' dialogs when the player's union changes. It lives from its first use to the logout.</summary>
public sealed class UnionUIManager : Component
{
    private static UnionUIManager? s_instance;

    private readonly Listeners _listeners = new();

    public static UnionUIManager GetInstance() => s_instance.Alive() ?? (s_instance = new Node("_UnionUIManager").Add<UnionUIManager>());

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
