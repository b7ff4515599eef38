namespace Tidewarden.Client;

/// <summary>Runs a payment from the press to the delivery.</summary>
public static class PayController
{
    static PayController() => World.Resetting += () => PayingModules = null;

    public static bool s_paying => PayingModules is not null;

    /// <summary>Where the running payment was begun; null while there is none.</summary>
    public static ReportModules? PayingModules { get; internal set; }

    /// <summary>Shows the goods in the delivery's "data".</summary>
    public static void OnPaySuccessFromWebSocket(JsonNode? delivery)
    {
        PayingModules = null;
        RewardDisplayInfo goods = RewardMgr.Instance.GetRewardDisplayInfo(delivery.GetJson("data"));
        goods.Display(goods.HasRewardToDisplay);
    }

    [Push("localPayFailed")]
    public static void OnPayFailedFromWebSocket()
    {
        if (s_paying) TopTip.Show(Language.GetText("Pay.failed"));
        PayingModules = null;
    }
}
