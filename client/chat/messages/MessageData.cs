using Google.Protobuf;
using pb;

namespace Tidewarden.Client;

/// <summary>One message of the message center. Each feature derives its own kinds, which set the text and the icon.</summary>
public class MessageData
{
    private const int NameWidth = 5, NoParent = -1;

    public int type, id, friendType;
    public string iconKey = "system";

    /// <summary>It may hold tags; the names in it cannot open any.</summary>
    public string msg = Language.GetText("UI.msg.unknown");

    /// <summary>The row shows the wanted button.</summary>
    public bool canBeWanted;
    public List<SubMessageData> subMessageList = [];

    /// <summary>The attacker is the very player who was wanted.</summary>
    protected bool _isAttackByWanteder;

    private readonly string _wantedName;
    private int _parentFriendUid = NoParent;
    private string _parentFriendName = "";

    public MessageData(MessageCenterMessageItem item, bool parseSubMessages)
    {
        (type, id, friendType, _wantedName) = ((int)item.Type, item.Id, (int)item.FriSrc, item.TName);
        SenderBaseData = new PlayerBaseData(item);
        if (parseSubMessages) subMessageList = SubMessageData.ParseSubMessage(item.SubMessageList, false);
    }

    public PlayerBaseData SenderBaseData { get; }

    public virtual string ShowName => Shown(SenderBaseData.Name);

    public virtual string WantedType => "";

    public virtual bool IsShowHandleButton => false;

    public bool IsFriend => friendType is >= 1 and <= 9;

    public bool IsDegreeFriend => _parentFriendUid != NoParent;

    public string ShowParentFriendName => Shown(_parentFriendName);

    public string ShowWantedName => Shown(_wantedName);

    public static string GetIdentityPostfix(bool isSelf, bool isFriend, bool isDegreeFriend) =>
        isSelf ? "_self" : isFriend ? "_friend" : isDegreeFriend ? "_friendOffriend" : "";

    internal static string Shown(string name) => Text.Literal(Utils.ShortenNick(name, NameWidth));

    /// <summary>The kind's own block; null when there is none, or none that can be read.</summary>
    protected static T? ReadBlock<T>(MessageCenterMessageItem item) where T : class, IMessage, new()
    {
        try
        {
            return item.SpecData.IsEmpty ? null : ProtocolHelper.Deserialize<T>(item.SpecData.ToByteArray());
        }
        catch (WireException)
        {
            return null;
        }
    }

    /// <summary>The first of the friends through whom the sender is known.</summary>
    protected void SetParentFriend(IList<uint> uids) =>
        (_parentFriendUid, _parentFriendName) = uids is [var first, ..] ? ((int)first, FriendMgr.Instance.GetFriendByUid((int)first).Name) : (NoParent, "");
}

/// <summary>A line under a message: what a pet or an item had to do with it.</summary>
public class SubMessageData
{
    private const uint Wanted = 0, MiniShield = 100;

    public string name = "";

    public virtual Sprite? IconSprite => null;

    public virtual string MsgContent => "";

    public string ShowName => MessageData.Shown(name);

    /// <summary>Kinds that are not known are left out.</summary>
    public static List<SubMessageData> ParseSubMessage(IEnumerable<MessageCenterMessageItemSubMessage> items, bool isWantedEqualsAttacker) =>
    [
        .. items.Select(item => item.SubType switch
        {
            Wanted => new SubMessageData_Wanted(item, isWantedEqualsAttacker),
            MiniShield => new SubMessageData_MiniShield(item),
            _ => (SubMessageData?)null,
        }).OfType<SubMessageData>(),
    ];
}
