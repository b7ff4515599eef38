namespace Tidewarden.Client;

/// <summary>The shop's package of the day.</summary>
[ActivityRecord(ActivityName.DailyPackage)]
public sealed class ActDataDailyPackage : ActivityData
{
    public ActDataDailyPackage(JsonNode? json) : base(json) => ReportModuleID = ReportSecondaryModuleID.DailyPackage;

    public string Pid { get; private set; } = "";
    public int HasBuyTimes { get; set; }
    public int MaxBuyTimesLimit { get; set; }
    public int ModelID { get; set; }
    public bool HasBuyTimesLimit => MaxBuyTimesLimit > 0;

    public void IncreaseHasBuyTimes()
    {
        if (!HasBuyTimesLimit) return;
        HasBuyTimes++;
        EventCenter.Invoke(EventNames.RefreshActivityStatus, Id);
    }

    public override void OnInitData() => CoroutineProxy.Start(SimpleActivityMgr.Instance.RequestDailyPackageDetail(this));

    public void SetupDetailInfo(JsonNode? json) => Pid = json.GetString("pid");
}
