namespace Tidewarden.Client;

/// <summary>Deliveries that the server sends unasked.</summary>
internal static class PayPushes
{
    [Push("localPayReward")]
    private static void OnLocalPayReward(JsonObject push)
    {
        // The local gateway lists the new totals; a reward has them as members.
        JsonNode? delivery = push.GetJson("message");
        if (delivery.GetJson("data") is JsonObject data)
        {
            foreach (JsonNode? total in data.GetArray("amount")) data[total.GetString("type")] = total.GetLong("num");
        }

        ReportAction action = PayController.s_paying ? ReportAction.ThirdPartyGetRewardInTime : ReportAction.ThirdPartyGetRewardOutTime;
        LocalPayManager.Instance.ReportLocalPayData(action, PayController.s_param.modules, "");
        PayController.OnPaySuccessFromWebSocket(delivery);
    }

    /// <summary>The page of an earlier payment may still be open, and must not end this one.</summary>
    [Push("localPayFailed")]
    private static void OnLocalPayFailed(JsonObject push)
    {
        JsonNode? news = push.GetJson("message");
        if (!PayController.IsPayingLocally(news.GetString("order"))) return;
        if (news.GetBool("isPurseEmpty")) PayController.StopPay(PayController.ResultType.NotSufficient, null);
        else PayController.OnPayFailedFromWebSocket();
    }

    [Push("AddAsset", Type = "pay")]
    private static void OnPaidAsset(JsonObject push) => PayController.OnPaySuccessFromWebSocket(push);
}
