namespace Tidewarden.Client;

/// <summary>A member's union, on its page of the main screen.</summary>
public sealed class UIUnionMainPanel : UIWin
{
    /// <summary>How often the union's record is fetched again while the player looks at it: the other members change it.</summary>
    private const float RefreshSeconds = 20;

    [Bound] private UIUnionPanel _unionPanel = null!;
    [Bound] private Button _helpBtn = null!;

    protected override void OnAwake()
    {
        _helpBtn.Clicked += () => UIManager.Open(WinID.UIUnionHelpPanel, _unionPanel.IsTargetPanel ? 1 : 0);
        _unionPanel.Node.SetActive(false);
    }

    protected override void OnWinEnable()
    {
        Listeners.On(EventNames.CloseUnion, Leave);
        Listeners.On(EventNames.UnionQuit, Leave);
        Listeners.On<SelectPageChangeParam>(EventNames.OnSelectedPageChange, param =>
        {
            if (param.SelectedPage != (int)NavigationPageIndex.Union) return;
            UnionManager.Instance.InitInformation();
            ShowPanel();
        });
        Every(RefreshSeconds, RefreshSeconds, Refresh);
    }

    protected override void OnWinDisable() => CancelCalls();

    /// <param name="openParams">The number of a tab, or null.</param>
    protected override void OnOpen(object? openParams)
    {
        _unionPanel.Node.SetActive(true);
        if (!UnionManager.IsPageSelected) return;
        if (openParams is int tab) _unionPanel.Show(tab);
        else _unionPanel.Show();
        UnionManager.Instance.InitUnionPanel();
    }

    /// <summary>Not while a reward shows: its medals are in the record already, and would count again as they reach their counter.</summary>
    private static void Refresh()
    {
        UnionManager union = UnionManager.Instance;
        if (union is { IsHaveUnion: true, IsUnionPanel: true } && !RewardMgr.Instance.IsDisplayingReward)
            union.GetUnionModel().GetUnionInfomation().GetUnionInfo(union.UnionId, isQuiet: true);
    }

    private void ShowPanel()
    {
        _unionPanel.Show();
        UnionManager.Instance.InitUnionPanel();
    }

    private void Leave()
    {
        _unionPanel.ResetData();
        Close();
        CoroutineProxy.Start(UnionUIManager.ShowPage());
    }
}
