namespace Tidewarden.Client;

/// <summary>The order slips on the stall.</summary>
public sealed class UIIndentMissionItems : Component
{
    [Bound] private Node _transItemContainer = null!;
    [Bound] private Template _goItemPref = null!;

    private readonly List<Node> _shown = [];
    private NodePool? _poolItem;

    public void Init(IndentMissionBatchData batch)
    {
        Node.SetActive(true);
        _poolItem ??= new NodePool(_goItemPref);
        foreach (Node slip in _shown) _poolItem.GiveBack(slip);
        _shown.Clear();
        for (int index = 0; index < batch.MissionCount; index++)
        {
            Node slip = _poolItem.Take(_transItemContainer);
            _shown.Add(slip);
            slip.SetAsLastSibling();
            slip.Require<UIIndentMissionItem>().Init(IndentMissionMgr.Instance.GetDataByIndex(index));
        }
    }

    public void Hide() => Node.SetActive(false);

    protected override void OnDestroy() => _poolItem?.Clear();
}

/// <summary>An order slip. A tap opens the order.</summary>
public sealed class UIIndentMissionItem : Component
{
    private static readonly Color ColorNotEnough = Color.Bytes(243, 10, 10), ColorReach = Color.Bytes(38, 220, 14);
    private static readonly Color OutlineNotEnough = Color.White, OutlineReach = Color.Bytes(8, 26, 60);

    [Bound] private Image _imgIcon = null!;
    [Bound] private Node _goDone = null!;

    /// <summary>What the number stands on.</summary>
    [Bound] private Node _plate = null!;
    [Bound] private Text _txtNum = null!;
    [Bound] private Button _btn = null!;

    private IndentMissionData _data = new();

    public void Init(IndentMissionData order)
    {
        _data = order;
        bool isDone = order.MissionStatus == IndentMissionData.Status.Done;
        _txtNum.Value = isDone ? "" : order.StringSchedule;
        bool isReached = order.MissionStatus == IndentMissionData.Status.Reach;
        _txtNum.Color = isReached ? ColorReach : ColorNotEnough;
        _txtNum.OutlineColor = isReached ? OutlineReach : OutlineNotEnough;
        _plate.SetActive(!isDone);
        _goDone.SetActive(isDone);
        _btn.Interactable = !isDone;
        Run(PropertyUtils.SetPropertyIcon(_imgIcon, PropertyNames.IndentProp, order.SubKey));
    }

    protected override void Awake() => _btn.Clicked += () => UIManager.Open(WinID.UIIndentMissionReward, _data);
}

/// <summary>How many orders are done, and the box for all of them.</summary>
public sealed class UIIndentMissionBatch : Component
{
    [Bound] private Image _imgFill = null!;
    [Bound] private Text _txtBatchSchedule = null!;
    [Bound] private Button _btnBatch = null!;
    [Bound] private Skeleton _spineBox = null!;
    [Bound] private Node _goBoxEffect = null!, _goRewards = null!;
    [Bound] private RewardPreviewItem[] _rewards = [];

    private RewardData _reward = new();

    private string BackName => $"{nameof(UIIndentMissionBatch)}.{Node.Name}";

    public void Init(IndentMissionBatchData batch)
    {
        Node.SetActive(true);
        _reward = batch.Reward;
        _imgFill.Fill = batch.FloatMissionSchedule;
        _txtBatchSchedule.Value = batch.StringMissionSchedule;
        _spineBox.Play("loop", loop: true);
        _spineBox.Frozen = batch.BatchStatus != IndentMissionBatchData.Status.Reach;
        _goBoxEffect.SetActive(!_spineBox.Frozen);
        HideRewardTip();
    }

    public void Hide()
    {
        HideRewardTip();
        Node.SetActive(false);
    }

    protected override void Awake()
    {
        _btnBatch.OnSingleClick(OnBtnBatchClick);
        _goBoxEffect.SetActive(false);
    }

    protected override void OnDisable() => HideRewardTip();

    private void OnBtnBatchClick()
    {
        switch (IndentMissionMgr.Instance.Status)
        {
            case IndentMissionBatchData.Status.Reach:
                IndentMissionMgr.Instance.RequestBatchReward();
                break;
            case IndentMissionBatchData.Status.Collecting when _goRewards.Active:
                HideRewardTip();
                break;
            case IndentMissionBatchData.Status.Collecting:
                _goRewards.SetActive(true);
                EventCenter.Invoke(EventNames.OpenWindow, new BackInfo(BackName) { close = HideRewardTip });
                _reward.ShowForRewardPreviewItem(_rewards);
                break;
        }
    }

    private void HideRewardTip()
    {
        if (!_goRewards.Active) return;
        _goRewards.SetActive(false);
        EventCenter.Invoke(EventNames.CloseWindow, new BackInfo(BackName));
    }
}

/// <summary>The wait for the next orders, which gems can end.</summary>
public sealed class UIIndentMissionWating : Component
{
    [Bound] private Image _imgFill = null!;
    [Bound] private Text _txtTip = null!, _txtBatchSchedule = null!, _txtPrice = null!;
    [Bound] private Button _btnBuy = null!;

    private IndentMissionBatchData _data = new();
    private Action? _refreshCallBack;

    public void Init(IndentMissionBatchData batch, Action refreshCallBack)
    {
        Node.SetActive(true);
        _data = batch;
        _refreshCallBack = refreshCallBack;
        bool isOver = batch.BatchStatus == IndentMissionBatchData.Status.Done;
        _txtPrice.Value = $"{batch.RefreshPrice}";
        Utils.SetButtonLocked(_btnBuy, batch.RemainNumByDiamond < 1 || isOver);
        _txtTip.Value = Language.GetText(isOver ? "UI.IndentMission.batchLimit" : "UI.IndentMission.newBatchTip");
        StopRoutines();
        if (isOver)
        {
            _txtBatchSchedule.Value = "";
            _imgFill.Fill = 1;
        }
        else Run(Countdown());
    }

    public void Hide() => Node.SetActive(false);

    protected override void Awake() => _btnBuy.Clicked += OnBtnBuyClick;

    private IEnumerator Countdown()
    {
        while (_data.Countdown >= 1)
        {
            _txtBatchSchedule.Value = Utils.SecondToHMS((int)_data.Countdown);
            _imgFill.Fill = _data.FloatCountdownSchedule;
            yield return Ticker.NextSecond;
        }

        _data.CalculateStatus();
        _refreshCallBack?.Invoke();
    }

    private void OnBtnBuyClick()
    {
        if (Global.userData.Diamond.Value >= _data.RefreshPrice) IndentMissionMgr.Instance.RefreshBatch();
        else UIPayVerify.Show(_data.RefreshPrice, new ReportModules(ReportPrimaryModuleID.action, ReportSecondaryModuleID.IndentMission));
    }
}
