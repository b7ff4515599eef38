namespace Tidewarden.Client;

/// <summary>Opens the window UIWantedUse.</summary>
public sealed record WantedBuyParam(string Uid, string Name, bool ImmediatelyUse, ReportModules ReportModule);

/// <summary>The way from a wanted button to the wanted order.</summary>
public static class WantedOrders
{
    public static void Offer(int uid, string name, ReportPrimaryModuleID module) => Open(WinID.UIBadmanTips, new UIBadManTipsOpenParam(() =>
    {
        if (Global.userData.Wanted.Value < 1) TopTip.Show(Language.GetText("Wanted.UseTips.NoItem"));
        else Open(WinID.UIWantedUse, new WantedBuyParam(StringUtils.Format("{0}", uid), name, ImmediatelyUse: true, new ReportModules(module)));
    }));

    private static void Open(WinID id, object param) => CoroutineProxy.Start(UIManager.Instance.OpenWin(id, null, param));
}
