using static Tidewarden.Client.MyChatMgr;

namespace Tidewarden.Client;

/// <summary>Sends the chat lines that carry an extra, and reads those that come.</summary>
public sealed class AdditionalChatMgr : PlainSingleton<AdditionalChatMgr>
{
    public const string TypeKey = "ExtraChatType";

    private static readonly Dictionary<ExtraChatType, Type> Kinds =
        TypeScan.Marked<ChatExtraAttribute>().ToDictionary(found => found.Mark.Type, found => found.Type);

    private static MyChatMgr Chat => MyChatMgr.Instance;

    private static string RecruitText => UnionData.Instance.MyData.Name + Language.GetText("UnionRecruit.mssage.msg", "");

    /// <summary>Null for a kind that is not known.</summary>
    public ExtraInfo? CreateExtraInfo(JsonNode append) =>
        Kinds.TryGetValue((ExtraChatType)append.GetInt(TypeKey), out Type? kind) ? (ExtraInfo?)Activator.CreateInstance(kind, append) : null;

    public void ExtraClickToSkip(ExtraInfo extra) => extra.OnClick();

    public void SendNormalMsg(RoomType type, string text) => Chat.SendMessageRoom(type, text);

    public void SendUnionGroup(RoomType type) =>
        Chat.SendMessageRoom(type, Language.GetText("UnionChat.UnionGroup.tips.msg"), UnionGroupExtra.CreateJson());

    public void SendDungeonHelp(RoomType type) =>
        Chat.SendMessageRoom(type, Language.GetText("UnionChat.DungeonHelp.tips.msg"), DungeonHelpExtra.CreateJson());

    public void SendUnionRecruit(RoomType type) => Chat.SendMessageRoom(type, RecruitText, UnionRecruitExtra.CreateJson());

    public void SendUnionRecruit(int uid) => Chat.SendMessagePersonal(RecruitText, uid, UnionRecruitExtra.CreateJson());

    public void SendUnionDotationMsg(int msgId, long expire, string propertyName, int subKey, int num)
    {
        string text = UnionDotationExtraMsg.TextOf(propertyName, subKey) + Language.GetText("Chat.Tips.Upgrade");
        Chat.SendMessageRoom(RoomType.Union, text, UnionDotationExtraMsg.CreateJson(msgId, expire, propertyName, subKey, num));
    }
}
