namespace Tidewarden.Client;

/// <summary>Trades between players.</summary>
public sealed class TradeSystemMgr : ComponentSingleton<TradeSystemMgr>
{
    private enum ExchangeState { Asked, Accepted, Refused }

    [Push("trade_send")]
    private static IEnumerator OnReceiveSendPropBroadcast(JsonObject push)
    {
        if (ParamsOf(push) is [var friend, _, var prop, ..])
            yield return UIInform.Show(new InformDataTradeSystem("LBSRV.TipsNew.TradeSystem.FriendSend", friend, push, prop));
    }

    [Push("trade_exchange")]
    private static IEnumerator OnReceiveExchangePropBroadcast(JsonObject push)
    {
        if (ParamsOf(push) is not [var asker, var asked, var offered, var wanted, var state, ..]) yield break;
        (int friend, int got, int given) = asker == Global.userData.uid ? (asked, wanted, offered) : (asker, offered, wanted);
        string? textKey = (ExchangeState)state switch
        {
            ExchangeState.Asked => "LBSRV.TipsNew.TradeSystem.FriendRequestExchange",
            ExchangeState.Accepted => "LBSRV.TipsNew.TradeSystem.FriendAcceptExchange",
            ExchangeState.Refused => "LBSRV.TipsNew.TradeSystem.FriendRefuseExchange",
            _ => null,
        };
        if (textKey is not null) yield return UIInform.Show(new InformDataTradeSystem(textKey, friend, push, given, got));
    }

    private static int[] ParamsOf(JsonObject push) => Array.ConvertAll(push.GetArray("params"), JsonUtils.ToInt);
}
