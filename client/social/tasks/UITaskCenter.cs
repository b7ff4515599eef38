namespace Tidewarden.Client;

public sealed record TaskCenterOpenParam(UITaskCenter.TabType tabType);

/// <summary>A content that wants to know each time its tab is chosen.</summary>
public interface ITaskContent
{
    void OnTabActive();
}

public abstract class TaskCenterContentBase : Component
{
    private Action<bool>? _setLoadingActive;

    public void SetLoadingActiveCallback(Action<bool> callback) => _setLoadingActive = callback;

    protected void SetLoadingActive(bool isActive) => _setLoadingActive?.Invoke(isActive);
}

/// <summary>The referral activities, a tab for each that is on. A tab's content is made when it is first chosen.</summary>
public sealed class UITaskCenter : UIWin
{
    /// <summary>Has the contents' templates, under the names of the tab types.</summary>
    [Bound] private ObjectCache _prefCache = null!;
    [Bound] private Node _transContainer = null!, _loadingParentGO = null!;
    [Bound] private TabGroup _tabGroup = null!;
    [Bound] private UIGroupAppear _tabGroupAppear = null!;

    private readonly Dictionary<TabType, Node> _contentDict = [];

    /// <summary>The tabs whose contents are still loading. Only the chosen tab shows the loading mark.</summary>
    private readonly HashSet<TabType> _loadingTabs = [];
    private TabInfo[] _tabs = [];
    private TabInfo[] _activeTabList = [];

    /// <summary>In the order of the template's buttons.</summary>
    public enum TabType { Invite, Recall }

    /// <summary>A routine. Without a parameter the invite tab is asked for.</summary>
    public static IEnumerator Show(TaskCenterOpenParam? openParam = null, Action<object?>? onClose = null) =>
        UIManager.Instance.OpenWin(WinID.UITaskCenter, onClose, openParam);

    protected override void OnAwake()
    {
        _prefCache.Init();
        _tabGroup.onChanged = index => OnTabChange((TabType)index);
        _tabs = [TabOf(TabType.Invite, InviteMgr.ActivityId), TabOf(TabType.Recall, ActivityName.CallBack)];
        Global.Assets.loadingPrefab?.Instantiate(_loadingParentGO);

        TabInfo TabOf(TabType type, string id) => new(type, id, _tabGroup.Buttons[(int)type]!.Node);
    }

    protected override void OnWinEnable()
    {
        Listeners.On<object?>(EventNames.RefreshActivityNotice, id =>
        {
            if (Array.Find(_tabs, tab => tab.activityId == id as string) is { } tab) SetRedPoint(tab);
        });
    }

    protected override void OnOpen(object? openParams)
    {
        ReportHelper.ReportActivity(ReportSecondaryModuleID.taskCenter, ReportAction.Enter, ReportOperationType.Active);
        SetupTab();
        _tabGroup.SelectedIndex = (int)LegalTabIndex(openParams);
    }

    protected override void OnClose()
    {
        base.OnClose();
        _tabGroup.SelectedIndex = -1;
        EventCenter.Invoke(EventNames.OnTaskCenterClose);
        ActivityCenterMgr.Instance.RefreshActivityNotice(ActivityName.MissionEntrance);
        RecallMgr.Instance.HasShowBoxAnimation = false;
    }

    private static void SetRedPoint(TabInfo tab) => tab.tabGO.Find("RedPoint")?.SetActive(tab.IsShown && tab.activityData.IsNotice);

    private void SetupTab()
    {
        _activeTabList = [.. _tabs.Where(tab => tab.IsShown).OrderBy(tab => tab.activityData.Priority)];
        foreach (TabInfo tab in _tabs) tab.tabGO.SetActive(tab.IsShown);
        foreach ((int place, TabInfo tab) in _activeTabList.Index())
        {
            tab.tabGO.SiblingIndex = place;
            SetRedPoint(tab);
        }

        _tabGroupAppear.Show();
    }

    private TabType LegalTabIndex(object? openParams)
    {
        TabType wanted = (openParams as TaskCenterOpenParam)?.tabType ?? TabType.Invite;
        return _activeTabList.Length == 0 || Array.Exists(_activeTabList, tab => tab.tabType == wanted) ? wanted : _activeTabList[0].tabType;
    }

    private void OnTabChange(TabType chosen)
    {
        CheckTab(chosen);
        ShowLoading();
        foreach ((TabType type, Node content) in _contentDict)
        {
            content.SetActive(type == chosen);
            if (type != chosen) continue;
            TabInfo tab = _tabs[(int)type];
            ActivityCenterMgr.Instance.RecordCheckDetailTimestamp(tab.activityId);
            ActivityDataFactory.ReportEntranceClick(ActivityPosition.MissionPanel, tab.activityData.ClickModuleID);
            (content.Get<TaskCenterContentBase>() as ITaskContent)?.OnTabActive();
        }
    }

    private void CheckTab(TabType type)
    {
        if (_contentDict.ContainsKey(type) || _prefCache.Get($"{type}") is not Template template) return;
        Node content = template.Instantiate(_transContainer);
        _contentDict[type] = content;
        content.Require<TaskCenterContentBase>().SetLoadingActiveCallback(isActive =>
        {
            if (isActive) _loadingTabs.Add(type);
            else _loadingTabs.Remove(type);
            ShowLoading();
        });
    }

    private void ShowLoading() => _loadingParentGO.Alive()?.SetActive(_loadingTabs.Contains((TabType)_tabGroup.SelectedIndex));

    private sealed record TabInfo(TabType tabType, string activityId, Node tabGO)
    {
        /// <summary>Looked up at each read: every new list of activities has new records, and the window is used again.</summary>
        public ActivityData activityData => ActivityCenterMgr.Instance.GetActDataByID(activityId);

        public bool IsShown => ActivityCenterMgr.Instance.IsActivityShow(activityId);
    }
}
