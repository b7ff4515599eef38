namespace Tidewarden.Client;

public enum IndentMissionMsgType
{
    /// <summary>A fruit that was given.</summary>
    SendProp = 1,

    /// <summary>A swap that was asked for.</summary>
    ExchangeProp = 2,
}

/// <summary>One line of the fruit orders' messages.</summary>
public sealed class IndentMissionMsgData
{
    private readonly long _createTimestamp;

    public IndentMissionMsgData(JsonNode? json)
    {
        MsgId = json.GetInt("msgID");
        Type = (IndentMissionMsgType)json.GetInt("msgType");
        _createTimestamp = json.GetLong("createTime");
        ExpireTimestamp = _createTimestamp + json.GetLong("validTime");
        int[] values = Array.ConvertAll(json.GetArray("params"), JsonUtils.ToInt);
        if (Type == IndentMissionMsgType.SendProp && values is [var giver, var receiver, var given, ..])
        {
            SourcerUid = giver;
            ReceiverUid = receiver;
            SourcerPropId = given;
        }
        else if (Type == IndentMissionMsgType.ExchangeProp && values is [var asker, var asked, var offered, var wanted, var state, ..])
        {
            SourcerUid = asker;
            ReceiverUid = asked;
            SourcerPropId = offered;
            ReceiverPropId = wanted;
            ExchangeState = (TradeSystemExchangeState)state;
        }
    }

    public int MsgId { get; }
    public IndentMissionMsgType Type { get; }

    /// <summary>When an open swap lapses.</summary>
    public long ExpireTimestamp { get; }

    /// <summary>Who has given or asked.</summary>
    public int SourcerUid { get; }
    public int ReceiverUid { get; }

    /// <summary>The kind that was given or offered.</summary>
    public int SourcerPropId { get; }
    public int ReceiverPropId { get; }
    public TradeSystemExchangeState ExchangeState { get; set; }

    public bool IsSourceByMe => SourcerUid == Global.userData.uid;

    public int FriendUid => IsSourceByMe ? ReceiverUid : SourcerUid;

    /// <summary>A swap that can still be answered or withdrawn.</summary>
    public bool IsPending => Type == IndentMissionMsgType.ExchangeProp && ExchangeState == TradeSystemExchangeState.UnResponse;

    /// <summary>Open swaps come first, then the newest.</summary>
    public static int Sort(IndentMissionMsgData msg1, IndentMissionMsgData msg2)
    {
        if (msg1.MsgId == msg2.MsgId) return 0;
        if (msg1.IsPending != msg2.IsPending) return msg1.IsPending ? -1 : 1;
        return msg1.IsPending
            ? msg2.ExpireTimestamp.CompareTo(msg1.ExpireTimestamp)
            : msg2._createTimestamp.CompareTo(msg1._createTimestamp);
    }

    public string GetContent(string friend)
    {
        if (Type == IndentMissionMsgType.SendProp)
            return IsSourceByMe
                ? Language.GetText("UI.IndentMission.MsgList.SendFriend", friend, NameOf(SourcerPropId))
                : Language.GetText("UI.IndentMission.MsgList.SendMe", NameOf(SourcerPropId));
        if (Type != IndentMissionMsgType.ExchangeProp) return "";
        return (ExchangeState, IsSourceByMe) switch
        {
            (TradeSystemExchangeState.UnResponse, true) => Text("UI.IndentMission.MsgList.ExchangeFriending"),
            (TradeSystemExchangeState.UnResponse, false) => Text("UI.IndentMission.MsgList.ExchangeMeing"),
            (TradeSystemExchangeState.Accept, true) => Text("UI.IndentMission.MsgList.ExchangeFriendAccept"),
            (TradeSystemExchangeState.Accept, false) => Text("UI.IndentMission.MsgList.ExchangeMeAccept"),
            (TradeSystemExchangeState.Refuse, _) => Text("UI.IndentMission.MsgList.ExchangeFriendRefuse"),
            _ => "",
        };

        string Text(string key) => Language.GetText(key, NameOf(SourcerPropId), friend, NameOf(ReceiverPropId));
        static string NameOf(int fruit) => PropertyUtils.GetPropertyNameText(PropertyNames.IndentProp, fruit);
    }
}
