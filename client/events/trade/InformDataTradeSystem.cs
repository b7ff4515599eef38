namespace Tidewarden.Client;

/// <summary>The banner for what a friend has done about a trade.</summary>
public sealed class InformDataTradeSystem : FriendNotice
{
    public InformDataTradeSystem(TradeType type, int friendUid, JsonNode? push, int propGot, int propGiven)
        : base(HandleType.TradeSystem, friendUid, push, isFriend: true)
    {
        string NameOf(int prop) => PropertyUtils.GetPropertyNameText(push.GetString("modName"), prop);
        Content = type switch
        {
            TradeType.TradeRecv => Language.GetText("LBSRV.TipsNew.TradeSystem.FriendRequestExchange", PlaceholderName, NameOf(propGiven)),
            TradeType.TradeRecvSucc =>
                Language.GetText("LBSRV.TipsNew.TradeSystem.FriendAcceptExchange", PlaceholderName, NameOf(propGiven), NameOf(propGot)),
            TradeType.TradeRefuse => Language.GetText("LBSRV.TipsNew.TradeSystem.FriendRefuseExchange", PlaceholderName, NameOf(propGiven)),
            TradeType.FriendSend => Language.GetText("LBSRV.TipsNew.TradeSystem.FriendSend", PlaceholderName, NameOf(propGot)),
            _ => "",
        };
    }
}
