using System.Globalization;

namespace Tidewarden.Client;

/// <summary>A member asks the union for a prop or a card.</summary>
[ChatExtra(ExtraChatType.UnionDotation)]
public sealed class UnionDotationExtraMsg : ExtraInfo
{
    public UnionDotationExtraMsg(JsonNode json) : base(ExtraChatType.UnionDotation)
    {
        MsgId = json.GetInt("msgId");
        ExpireTimestamp = json.GetLong("expire");
        PropData = new RewardDetailData(json.GetString("propertyName"), json.GetInt("num"), json.GetInt("num"), json.GetInt("subKey"));
        IsInOwnWords = json.GetInt("ownWords") == 1;
        Msg = TextOf(PropData.PropertyKey, PropData.SubKey);
    }

    public int MsgId { get; }

    /// <summary>In the server's Unix seconds.</summary>
    public long ExpireTimestamp { get; }

    /// <summary>What is asked for, and how many.</summary>
    public RewardDetailData PropData { get; }

    /// <summary>The line is a sentence of the asker's own. A player's names the prop, for games that don't know this kind of card.</summary>
    public bool IsInOwnWords { get; }

    /// <summary>The player has given it.</summary>
    public bool hasReceive { get; set; }

    /// <summary>False once the player has given it, or was refused in a way that another try would not change.</summary>
    public bool canSend { get; set; } = true;

    public override int RowPair => base.RowPair + (PropData.PropertyKey == PropertyNames.GuardCard ? 1 : 0);

    /// <summary>The id in the form in which the request to give something sends it.</summary>
    internal string MsgIdText => MsgId.ToString(CultureInfo.InvariantCulture);

    public static string TextOf(string propertyName, int subKey) =>
        Language.GetText("Union.Dotation.Chat.Content", PropertyUtils.GetPropertyNameText(propertyName, subKey));

    public static JsonObject CreateJson(int msgId, long expire, string propertyName, int subKey, int num) => new()
    {
        [AdditionalChatMgr.TypeKey] = (int)ExtraChatType.UnionDotation,
        ["msgId"] = msgId,
        ["expire"] = expire,
        ["propertyName"] = propertyName,
        ["num"] = num,
        ["subKey"] = subKey,
    };
}
