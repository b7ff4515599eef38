namespace Tidewarden.Client;

/// <summary>A small chest on the pier that stands for the great offer, with the time that it has left. It sinks when that is over.</summary>
public sealed class GiftBagEntrance : Component
{
    private const float SeaBed = -10, LeaveSeconds = 0.8f;

    [Bound] private Text _countDownText = null!;
    [Bound] private RaycastHelper _raycastHelper = null!;

    /// <summary>What is seen of it beside the wheel.</summary>
    [Bound] private Node _wheelEffectGO = null!;

    /// <summary>A gleam that finds the eye when the camera looks at the island.</summary>
    [Bound] private Node _islandEffectGO = null!;

    private readonly Listeners _listeners = new();
    private GiftBagData? _data;
    private bool _isTweening;

    /// <summary>To be called while its node is inactive.</summary>
    public void SetData(GiftBagData data) => _data = data;

    public void ShowEffect(bool onWheel, bool onIsland)
    {
        _wheelEffectGO.SetActive(onWheel);
        _islandEffectGO.SetActive(onIsland);
    }

    /// <summary>A routine.</summary>
    public IEnumerator DestroyEntrance()
    {
        _isTweening = true;
        yield return Node.MoveYTo(SeaBed, LeaveSeconds);
        if (this.Alive() is not null) Node.Destroy();
    }

    protected override void Awake()
    {
        _raycastHelper.OnClick = OnClick;
        ShowEffect(onWheel: true, onIsland: false);
        _listeners.On<CameraStatus>(EventNames.CameraStatus, OnCameraChange);
        _listeners.On<string>(EventNames.RefreshActivityStatus, OnRefreshActivityStatus);
    }

    protected override void OnEnable()
    {
        Run(CountDown());
        if (_data is not null) Report(ReportAction.EntranceExposure, ReportOperationType.None);
    }

    protected override void OnDestroy()
    {
        _listeners.Clear();
        _data?.UnloadEntranceBundle();
    }

    private IEnumerator CountDown()
    {
        while (_data is null) yield return null;
        _countDownText.Node.Parent!.SetActive(!_data.Permanent);
        if (_data.Permanent) yield break;
        yield return Ticker.Show(_countDownText, () => _data.LeftSecond < 1 ? null : Utils.SecondToHMS(_data.LeftSecond));
        ActivityCenterMgr.Instance.GetActDataByID(_data.activityID).RefreshStatus(true);
        Leave();
    }

    private void OnCameraChange(CameraStatus status) =>
        ShowEffect(onWheel: status != CameraStatus.Seal, onIsland: status is CameraStatus.Main or CameraStatus.Build);

    private void OnRefreshActivityStatus(string id)
    {
        if (id == _data?.activityID && !ActivityCenterMgr.Instance.IsActivityShow(id)) Leave();
    }

    private void Leave()
    {
        if (!_isTweening) CoroutineProxy.Start(DestroyEntrance());
    }

    private void OnClick()
    {
        if (_isTweening) return;
        SuperGiftBagMgr.Instance.TryShow(wait4Prepare: false);
        Report(ReportAction.ClickEntrance, ReportOperationType.Active);
        ActivityDataFactory.ReportEntranceClick(ActivityPosition.MainBottomLeft, ReportEntranceClickModuleID.giftPackage);
    }

    private void Report(ReportAction action, ReportOperationType operation)
    {
        var modules = new ReportModules(ReportPrimaryModuleID.action, ReportSecondaryModuleID.giftPackage, _data!.GetReportModuleId());
        var record = new ReportOptionalData(action, operation, modules);
        record.SetProp(_data);
        ReportHelper.ReportToDataCenter(record);
    }
}
