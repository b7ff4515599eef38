namespace Tidewarden.Client;

/// <summary>An invitation to the union's chat group.</summary>
[ChatExtra(ExtraChatType.UnionGroup)]
public sealed class UnionGroupExtra : ExtraInfo
{
    public UnionGroupExtra(JsonNode json) : base(ExtraChatType.UnionGroup)
    {
        GroupName = json.GetString("groupName");
        GroupId = json.GetString("groupId");
        Msg = Language.GetText("UnionGroup.mssage.msg", GroupName);
    }

    public string GroupName { get; }

    public string GroupId { get; }

    public static JsonObject CreateJson() => new()
    {
        [AdditionalChatMgr.TypeKey] = (int)ExtraChatType.UnionGroup,
        ["groupName"] = UnionData.Instance.MyData.Name,
        ["groupId"] = UnionGroupMgr.Instance.GroupData.GroupId,
    };

    protected internal override void OnClick() => UnionGroupMgr.Instance.JoinGroupFromChat(this);
}
