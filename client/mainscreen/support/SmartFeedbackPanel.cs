namespace Tidewarden.Client;

/// <summary>The help: a tree of questions and answers, told like a chat, and the way to the customer service.</summary>
public sealed class SmartFeedbackPanel : UIWin
{
    public const string RootId = "0";

    private const int TreeItem = 0, QuestDoneItem = 1;

    [Bound] private Button _customerService = null!;
    [Bound] private Node _loading = null!, _feedbackNotice = null!;
    [Bound] private Text _versionAndBuildText = null!, _copyRightText = null!;
    [Bound] private MessageList _list = null!;

    public void OnQuestioItemClick(SmartFeedBackItemData itemData)
    {
        _list.Add<SmartFeedbackListItem>(TreeItem).SetItemData(itemData, this);
        _list.ResetToBottom();
    }

    public void AddQuestDoneItem(bool hasHelped)
    {
        _list.Add<SmartFeedbackQuestDoneListItem>(QuestDoneItem).initView(hasHelped, this);
        _list.ResetToBottom();
    }

    public void OnCustomerServiceClickHandle()
    {
        UIManager.Open(WinID.FeedbackPanel);
        FeedbackPanel.FeedbackNoticeVisible = false;
    }

    protected override void OnAwake()
    {
        _customerService.Clicked += OnCustomerServiceClickHandle;
        Global.Assets.loadingPrefab?.Instantiate(_loading);
    }

    protected override void OnOpen(object? openParams)
    {
        _versionAndBuildText.Value =
            $"{Language.GetText("About.version").Replace("{VERSION}", Global.FullVersion)}\u00A0{GameSettings.Instance.BuildNumber}";
        _copyRightText.Value = Language.GetText("About.copyright", Clock.LocalNow.Year);
        _list.ClearList();
        _loading.SetActive(true);
        SmartFeedbackMgr.Instance.RequestConfig(OnConfigLoaded);
        Listeners.On(EventNames.UpdateNoticeNum, ShowNotice);
        ShowNotice();
    }

    private void ShowNotice() => _feedbackNotice.SetActive(FeedbackPanel.FeedbackNoticeVisible);

    private void OnConfigLoaded()
    {
        if (!IsOpened) return;
        _loading.SetActive(false);
        _list.ClearList();
        if (SmartFeedbackMgr.Instance.IsContainItem(RootId))
            OnQuestioItemClick(SmartFeedbackMgr.Instance.GetItemDataById(RootId));
    }
}
