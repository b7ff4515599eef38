using System.Globalization;

namespace Tidewarden.Client;

/// <summary>One line of a chat.</summary>
public class ChatMsg
{
    public int senderID;

    /// <summary>As the sender wrote it: never markup.</summary>
    public string msg = "";

    /// <summary>In Unix seconds; 0 for a line that was made here.</summary>
    public long recordTime;
    public bool isSystem;
    public ExtraInfo? extralInfo;
    public string location = "";

    private bool _isVersionLimited;

    public ChatMsg()
    {
    }

    /// <exception cref="WireException">The sender, the profile or the extra cannot be read.</exception>
    public ChatMsg(pb.ChatMsg message)
    {
        Source = message;
        MsgID = message.ID;
        msg = message.Content.ToStringUtf8();
        recordTime = message.SendTime;
        if (!int.TryParse(message.SrcUID, CultureInfo.InvariantCulture, out senderID))
            throw new WireException("The sender is no number.");
        JsonObject ext = ObjectOf(message.Ext.ToStringUtf8());
        JsonObject profile = ProfileIn(ext);
        location = profile.GetString("location");
        profile["uid"] = senderID;
        SenderBaseData = new PlayerBaseData(profile);
        SetVersionLimit(profile);
        if (ext.GetJson("append") is { } append) extralInfo = AdditionalChatMgr.Instance.CreateExtraInfo(append);
    }

    public PlayerBaseData SenderBaseData { get; set; } = new();

    /// <summary>The server's; 0 for a line that was made here.</summary>
    public ulong MsgID { get; }

    public bool NeedIgnore => _isVersionLimited || extralInfo?.NeedIgnore == true;

    public bool IsOwn => senderID == Global.userData.uid;

    /// <summary>Neither a system line nor one with an extra.</summary>
    public bool IsNormal => !isSystem && extralInfo is null;

    /// <summary>What it was read from, which is also what the records file keeps.</summary>
    internal pb.ChatMsg? Source { get; }

    public void SetVersionLimit(JsonNode? profile)
    {
        if (Version.TryParse(profile.GetString("version"), out Version? least))
            _isVersionLimited = least > Version.Parse(Global.Version);
    }

    protected static JsonObject ProfileOf(pb.ChatMsg message) => ProfileIn(ObjectOf(message.Ext.ToStringUtf8()));

    private static JsonObject ProfileIn(JsonObject ext) => ObjectOf(Utils.DecodeChatData(ext.GetString("ext")));

    private static JsonObject ObjectOf(string text) =>
        text == "" ? [] : JsonUtils.ParseJson(text) as JsonObject ?? throw new WireException("The extra text is no JSON object.");
}

public class RoomChatMsg : ChatMsg
{
    public RoomChatMsg()
    {
    }

    public RoomChatMsg(pb.ChatMsg message) : base(message)
    {
    }
}

public sealed class UnionChatMsg : RoomChatMsg
{
    /// <summary>The sender's: 1 chief, 2 deputy, 3 elder, 4 member; 0 when the line does not say.</summary>
    public int position;

    public UnionChatMsg()
    {
    }

    public UnionChatMsg(pb.ChatMsg message) : base(message) => position = ProfileOf(message).GetInt("position");
}

/// <summary>The argument of <see cref="EventNames.ChatNewMsg"/>.</summary>
public record NewMsgInfo(MyChatMgr.RoomType type, ChatMsg msg);

/// <param name="uid">The partner's.</param>
/// <param name="isNewFriendRecord">The chat begins with this line.</param>
public sealed record NewPrivateMsgInfo(int uid, ChatMsg msg, bool isNewFriendRecord) : NewMsgInfo(MyChatMgr.RoomType.Private, msg);
