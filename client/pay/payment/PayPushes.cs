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

    [Push("AddAsset", Type = "pay")]
    private static void OnPaidAsset(JsonObject push) => PayController.OnPaySuccessFromWebSocket(push);
}
