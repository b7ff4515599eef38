using pb;

namespace Tidewarden.Client;

/// <summary>Writing to the customer service about an application that was not paid, and applying for it again.</summary>
public sealed class UIEarningOnlineFeedback : UIWin
{
    private const int OwnRow = 0, ServiceRow = 1;
    private const string KeyPrefix = "EarningOnline.Feedback.";

    [Bound] private Button _btnClose = null!, _btnSubmit = null!;
    [Bound] private InputField _input = null!;

    /// <summary>The button that applies again.</summary>
    [Bound] private Node _goRetry = null!;
    [Bound] private VirtualList _virtualList = null!;
    [Bound] private Text _applyTime = null!, _bank = null!, _name = null!, _account = null!, _state = null!, _thb = null!;

    private ScrollView _scrollRect = null!;
    private Routine? _cSetBottom;
    private EarningOnlineApplyData _data = new();

    // The manager's own list: a line that is added here is there at the next opening.
    private List<EarningOnlineFeedbackMsg> _listMsg = [];

    private static EarningOnlineMgr Mgr => EarningOnlineMgr.Instance;

    protected override void OnAwake()
    {
        _btnClose.Clicked += CloseWithoutParam;
        _btnSubmit.Clicked += Send;
        _input.Submitted += _ => Send();
        _goRetry.Require<Button>().Clicked += Retry;
        _scrollRect = _virtualList.scrollRect;
        _virtualList.GetItemPrefabIndex = index =>
            index < _listMsg.Count && _listMsg[index].type == EarningOnlineFeedbackMsg.Type.Player ? OwnRow : ServiceRow;
        _virtualList.OnRequestItem = FillBubble;
    }

    protected override void OnWinEnable()
    {
        Listeners.On(EventNames.EarningOnlineApplySucc, OnApplicationChanged);
        Listeners.On(EventNames.EarningOnlineRefreshUI, OnApplicationChanged);

        // An answer that comes while the player looks shows at once.
        Listeners.On(EventNames.RefreshActivityNotice, () =>
        {
            if (IsOpened && Mgr.hasNewFeedback) Fetch();
        });
    }

    protected override void OnOpen(object? openParams)
    {
        _data = openParams as EarningOnlineApplyData ?? new EarningOnlineApplyData();
        _input.Value = "";
        FillHeader();
        _listMsg = [];
        Fetch();
    }

    protected override void OnClose()
    {
        base.OnClose();
        Mgr.hasNewFeedback = false;
        EventCenter.Invoke(EventNames.RefreshActivityNotice, ActivityName.EarningOnline);
    }

    private void FillHeader()
    {
        EarningOnlineApplyInfo info = _data.Info;
        _applyTime.Value = EarningOnlineApplyData.TimeText("EarningOnline.Log.applyTime", info.ApplyTime);
        _bank.Value = Language.GetText(KeyPrefix + "bank", EarningOnlineTables.NameOf(info.Channel));
        _bank.Node.SetActive(info.Channel != EarningOnlineMgr.E_Wallet);
        _name.Value = Language.GetText(KeyPrefix + "name", info.Name);
        _account.Value = Language.GetText(KeyPrefix + "account", info.ChannelNum);
        _thb.Value = Mgr.FormatCurrency(info.WithDrawAmount, info.Country);
        FillState();
    }

    private void FillState()
    {
        _state.Value = Language.GetText(KeyPrefix + Messages.NameOf(_data.AuditStatus));
        _goRetry.SetActive(_data.AuditStatus == EarningOnlineAuditStatus.Failed);
    }

    private void Fetch()
    {
        Mgr.GetFeedbackList(list =>
        {
            if (IsDestroyed || !IsOpened || (ReferenceEquals(list, _listMsg) && list.Count == _virtualList.ItemCount)) return;
            _listMsg = list;
            _virtualList.Rebuild(list.Count);
            ScrollToBottom();
        });
    }

    private void FillBubble(VirtualListItem row)
    {
        var bubble = row.Node.Require<UIChatNormalMsg>();
        EarningOnlineFeedbackMsg line = _listMsg.ElementAtOrDefault(row.Index);
        bubble.SetMsg(line.content ?? "");
        if (line.type == EarningOnlineFeedbackMsg.Type.Player) bubble.SetSelfInfo();
    }

    private void Send()
    {
        string text = _input.Value;
        if (string.IsNullOrWhiteSpace(text))
        {
            _input.AskAgain();
            return;
        }

        Mgr.SubmitFeedback(text);
        _listMsg.Add(new EarningOnlineFeedbackMsg(EarningOnlineFeedbackMsg.Type.Player, text));
        _virtualList.AddItems(1);
        _input.Value = "";
        ScrollToBottom();
    }

    private void ScrollToBottom()
    {
        if (_cSetBottom is not { IsDone: false }) _cSetBottom = Run(_scrollRect.GlideToFoot());
    }

    private void Retry()
    {
        EarningOnlineApplyInfo info = _data.Info;
        var request = new EarningOnlineApplyClientReq(EarningOnlineApplyClientReq.Again, info.WithDrawAmount, info.Stage, info.ApplyID);
        UIManager.Open(WinID.UIEarningOnlineWithdrawCash, request);
    }

    private void OnApplicationChanged(object? changed)
    {
        if (changed is not EarningOnlineApplyData application || application.ApplyID != _data.ApplyID) return;
        _data = application;
        FillState();
    }

    [WindowSample(WinID.UIEarningOnlineFeedback)]
    private static EarningOnlineApplyData Sample() => new(new EarningOnlineApplyInfo
    {
        ApplyID = 1, Channel = "EarningOnline.bank.driftwood", Name = "Captain Tinfoil", ChannelNum = "****0042", WithDrawAmount = 50,
        AuditStatus = EarningOnlineAuditStatus.Failed, ApplyTime = 1_800_000_000,
    }, shared: false);
}
