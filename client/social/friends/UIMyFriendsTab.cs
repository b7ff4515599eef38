using static Tidewarden.Client.UIMyFriends;

namespace Tidewarden.Client;

/// <summary>The three tabs of the friends' window, and their red dots.</summary>
public sealed class UIMyFriendsTab : Component
{
    private static readonly showType[] Tabs = [showType.platfrom, showType.chatList, showType.inGame];

    // Reports count the tabs in another order, from 1.
    private static readonly showType[] Reported = [showType.none, showType.platfrom, showType.inGame, showType.chatList];

    [Bound] private UIMyFriends _uiMyFriends = null!;
    [Bound] private TabGroup _tabGroup = null!;
    [Bound] private Node _chatNotice = null!, _strangerNotice = null!;

    private readonly Listeners _listeners = new();

    public void Show(showType showTab)
    {
        Node.SetActive(true);
        _tabGroup.SelectedIndex = Array.IndexOf(Tabs, showTab);
        if (showTab == showType.inGame) DailyFlag.Instance.DeleteFlag(DailyFlag.RecommendFriendTab);
        FriendReports.FriendList(ReportAction.FriendChangeTab, Array.IndexOf(Reported, showTab));
        UpdateNotice();
    }

    public void Hide() => Node.SetActive(false);

    public void UpdateNotice()
    {
        if (!Node.Active) return;
        _chatNotice.SetActive(MyChatMgr.Instance.HasNewChat);
        _strangerNotice.SetActive(FriendMgr.Instance.NeedShowRecommendNotice);
    }

    protected override void Awake()
    {
        _tabGroup.onChanged += index =>
        {
            if (index >= 0 && index < Tabs.Length) _uiMyFriends.Type = Tabs[index];
        };
        _listeners.On<NewPrivateMsgInfo>(EventNames.ChatNewMsg, _ => UpdateNotice());
        _listeners.On(EventNames.RefreshFriendApplyList, UpdateNotice);
        _listeners.On(EventNames.OpenPrivateChat, UpdateNotice);
        _listeners.On<Hashtable>(EventNames.MyFriendDataChange, change =>
        {
            if (change["claim"] is true) UpdateNotice();
        });
    }

    protected override void OnDestroy() => _listeners.Clear();
}
