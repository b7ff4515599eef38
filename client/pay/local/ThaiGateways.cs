namespace Tidewarden.Client;

/// <summary>Paying by a text message that the gateway dictates.</summary>
public sealed class PayESMSMOL : PayThirdPartyBase
{
    private const int Success = 200;

    protected override IEnumerator PayHandle(ShopListItem product)
    {
        string price = PriceDigits + GatewayAccount.Currency;
        var form = new Form
        {
            ["for"] = product.pid, ["channel"] = GatewayAccount.SmsChannel, ["operator"] = "", ["orderid"] = OrderId, ["price"] = price,
            ["sid"] = Account.SmsServerId, ["uid"] = Uid,
            ["sig"] = Account.Sign(GatewayAccount.SmsChannel, product.pid, OrderId, price, Account.SmsServerId, Uid),
        };
        var request = new HTTPExternalOperation(SmsHost + GatewayPaths.Sms, form, 2 * Config.DefaultTimeout, useGetType: true);
        yield return request;

        JsonObject? reply = request.GetJsonData();
        long code = reply.GetLong("code");
        if (code == Success)
        {
            AndroidNative.SendMsg(reply.GetString("short_code"), reply.GetString("sms_text"));
            Accepted(null);
            yield break;
        }

        Report(isAccepted: false, $"{code}");
        Refused(TextOf(reply.GetString("message"), isAccepted: false), $"{code}");
    }
}

/// <summary>Paying on the wallet's page. That page leads back by a link only when it has not been paid.</summary>
public sealed class PayTrueWallet : PayThirdPartyBase
{
    protected override IEnumerator PayHandle(ShopListItem product)
    {
        string price = PriceDigits + GatewayAccount.Currency;
        string channel = GatewayAccount.WalletChannel;
        string serverId = Account.WalletServerId;
        string sig = Account.Sign(channel, product.pid, OrderId, price, serverId, Uid);
        Utils.OpenURL(
            $"{SmsHost}{GatewayPaths.Wallet}?for={product.pid}&channel={channel}&orderid={OrderId}&price={price}&sid={serverId}&uid={Uid}&sig={sig}");
        Accepted(null);
        yield break;
    }
}
