namespace Tidewarden.Client;

/// <summary>Runs a payment from the press to the delivery.</summary>
public static class PayController
{
    static PayController() => World.Resetting += () => (PayingModules, PayChannel) = (null, null);

    public enum ChannelType { Editor, Google, Ios, UpayPointCard, UpayEbanks, PsmsMOL, TrueWallet }

    public enum ResultType { Succ, Fail, Cancel, TimeOut, Limited, SuccNotBack, NotSufficient }

    /// <summary>Null until a channel has been chosen.</summary>
    public static PayBase? PayChannel { get; internal set; }

    public static bool s_paying => PayingModules is not null;

    /// <summary>Where the running payment was begun; null while there is none.</summary>
    public static ReportModules? PayingModules { get; internal set; }

    /// <param name="obj">The reason, if there is one.</param>
    public static void StopPay(ResultType type, string? obj)
    {
        PayingModules = null;
        EventCenter.Invoke(EventNames.PaymentStoped, new PayResult(type, obj));
    }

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

    public sealed record PayResult(ResultType type, string? Reason);
}

/// <summary>One way of paying.</summary>
public class PayBase
{
    public PayController.ChannelType ChannelType { get; init; }
}
