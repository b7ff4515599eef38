namespace Tidewarden.Client;

/// <summary>The shop's package of the day.</summary>
[ActivityRecord(ActivityName.DailyPackage)]
public sealed class ActDataDailyPackage : ActivityData
{
    private long _packageEndTimestamp;

    public ActDataDailyPackage(JsonNode? json) : base(json) => ReportModuleID = ReportSecondaryModuleID.DailyPackage;

    public string Pid { get; private set; } = "";
    public int HasBuyTimes { get; private set; }

    /// <summary>Purchases a day; 0 for no limit.</summary>
    public int MaxBuyTimesLimit { get; private set; }

    public int ModelID { get; private set; }
    public bool HasBuyTimesLimit => MaxBuyTimesLimit > 0;
    public bool IsReachLimitTimes => HasBuyTimesLimit && HasBuyTimes >= MaxBuyTimesLimit;

    public override bool IsShowAble() => base.IsShowAble() && !IsReachLimitTimes && NewDays.LocalTimeStamp < _packageEndTimestamp;

    public void IncreaseHasBuyTimes()
    {
        if (!HasBuyTimesLimit) return;
        HasBuyTimes++;
        EventCenter.Invoke(EventNames.RefreshActivityStatus, Id);
    }

    public override void OnInitData() => CoroutineProxy.Start(SimpleActivityMgr.Instance.RequestDailyPackageDetail(this));

    public void SetupDetailInfo(JsonNode? json)
    {
        JsonNode? product = json.GetJson("product");
        Pid = product.GetString("pid");
        ProductMgr.Instance.AddItem(new ShopListItem(product), ShopGroupType.DailyPackage);
        HasBuyTimes = json.GetInt("buy");
        MaxBuyTimesLimit = json.GetInt("dailyMaxBuy");
        ModelID = json.GetInt("modeID");
        _packageEndTimestamp = NewDays.LocalTimeStamp + json.GetInt("endTime");
        EventCenter.Invoke(EventNames.RefreshActivityStatus, Id);
    }
}
