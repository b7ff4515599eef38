namespace Tidewarden.Client;

/// <summary>Lets the star box grow with what the player does, shows it, and buys it.</summary>
public sealed class GrowBoxMgr : ComponentSingleton<GrowBoxMgr>
{
    private readonly Listeners _listeners = new();

    /// <summary>Null while the event is not listed.</summary>
    public GrowBoxData? Data => ActivityCenterMgr.Instance.GetActDataByID(ActivityName.GrowBox) as GrowBoxData;

    public IEnumerator OpenWin()
    {
        if (Data is not { IsActive: true } data) yield break;
        yield return RequestDetail(); // only the server knows which stars it has counted
        if (!data.IsDetailBack) yield break;
        ReportHandle(ReportAction.ClickEntrance);
        yield return UIManager.Instance.OpenWin(WinID.UIGrowBox, _ =>
        {
            data.hasCheck = true;
            data.hasProgressTips = false;
            data.RefreshNoticeStatus();
        });
    }

    public IEnumerator RequestDetail()
    {
        HTTPOperation request = HTTP.Submit(URLs.ActionDetail, new Form { ["id"] = ActivityName.GrowBox }, processErrorCodeByDefault: true);
        yield return GameStateUtils.ActiveLoadingUntil(request);
        if (request.GetJsonData().GetRequestRet() == 0) Data?.SetupDetail(request.GetJsonData());
    }

    public IEnumerator BuyReward()
    {
        HTTPOperation request = HTTP.Submit(URLs.GrowBoxBuyReward, null, processErrorCodeByDefault: true);
        yield return GameStateUtils.ActiveLoadingUntil(request);
        if (request.GetJsonData().GetRequestRet() != 0) yield break;
        JsonNode? data = request.GetJsonData().GetJson("data");
        Global.userData.Diamond.ReadTotal(data);
        RewardMgr.Instance.GetRewardDisplayInfo(data.GetJson("reward")).Bought().Display();
        ActivityCenterMgr.Instance.SetActivityDoneStatus(ActivityName.GrowBox, isDone: true);
    }

    public void ReportHandle(ReportAction action)
    {
        var modules = new ReportModules(ReportPrimaryModuleID.action, ReportSecondaryModuleID.GrowBox);
        var record = new ReportOptionalData(action, ReportOperationType.Active, modules) { IconId = (int)(Data?.Type ?? 0) };
        record.SetExtraField($"{Data?.BoxId}");
        ReportHelper.ReportToDataCenter(record);
    }

    protected override void OnAwake()
    {
        _listeners.On<ValueChangedInfo>(EventNames.BeforePropertyChanged, change =>
        {
            if (Global.userData.IsOnNoviceGuide || Data is not { IsDetailBack: true, IsActive: true } data) return;
            long increment = change.TargetValue - change.OriginValue;
            if (data.Type == GrowBoxType.Star && increment > 0 && change.Type == PropertyNames.Star)
                data.RefreshCurrentValue((int)increment);
            else if (data.Type == GrowBoxType.Energy && change.Type == PropertyNames.Energy && increment < 0)
                data.RefreshCurrentValue((int)-increment);
        });
    }

    protected override void OnDestroy() => _listeners.Clear();
}
