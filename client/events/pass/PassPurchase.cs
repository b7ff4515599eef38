namespace Tidewarden.Client;

/// <summary>What the two windows that sell the pass have in common: the channel selector, and the way from the button to the open track.</summary>
internal sealed class PassPurchase(UIWin win, Node channelParent)
{
    private static readonly ReportModules Modules =
        new(ReportPrimaryModuleID.action, ReportSecondaryModuleID.giftPackage, ReportTernaryModuleID.Pass);

    private LocalPayManager.CreateStatus _createStatus;

    private static PassMgr Mgr => PassMgr.Instance;

    public void ShowLocalPayChannel(string pid)
    {
        if (_createStatus == LocalPayManager.CreateStatus.NotCreated)
            win.Run(UIPayChannelPullUpGroup.Show(channelParent, pid, status => _createStatus = status));
    }

    /// <summary>Asks the server first: the pass may have been bought elsewhere.</summary>
    public void OnBuyButtonClicked(bool report)
    {
        if (!Mgr.IsEventOnline)
        {
            Mgr.ShowEventEndTips(win.CloseWithoutParam);
            return;
        }

        if (Mgr.GetBuyPassShopItem() is not { } item) return;
        PayReportCache.Instance.SetOperation(Modules);
        if (report)
            PayReportCache.Instance.Report(ReportAction.ClickPay, item, channelType: LocalPayManager.Instance.GetCurrentReportChannel(item.pid));
        win.Run(Mgr.RequestInfo(_ =>
        {
            if (Mgr.Data.PassUnlock) Finish();
            else PayController.Pay(new PayController.Param { item = item, modules = Modules });
        }, needShowLoading: true));
    }

    public void OnPaySuccess(ShopListItem item)
    {
        if (item.pid != "" && item.pid == Mgr.GetBuyPassShopItem()?.pid && PayController.IsRealPaySuccess) Finish();
    }

    private void Finish()
    {
        Mgr.DoActivePass();
        win.Close(true);
    }
}
