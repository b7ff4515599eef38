namespace Tidewarden.Client;

/// <summary>Remembers where the purchase in progress began, so that all its reports say the same.</summary>
public sealed class PayReportCache : LoginSingleton<PayReportCache>
{
    private ReportModules _modules = new(ReportPrimaryModuleID.none);

    public void SetOperation(ReportModules modules) => _modules = modules;

    /// <param name="autoTrade">The pid of what the diamonds are bought for.</param>
    public void Report(ReportAction action, ShopListItem? item, string? autoTrade = null, ReportPartnerType channelType = ReportPartnerType.None)
    {
        var record = new ReportOptionalData(action, ReportOperationType.Active, _modules, channelType);
        if (item is { buyType: >= ShopType.FirstPay and <= ShopType.SceneGiftBag })
            record.SetProp(GiftBagMgr.Instance.GetGiftBagData(item.pid));
        else if (item is not null) record.SetProp(item);
        if (!string.IsNullOrEmpty(autoTrade)) record.SetGiftDetail(ProductMgr.Instance.GetItemByPid(autoTrade));
        ReportHelper.ReportToDataCenter(record);
    }
}
