namespace Tidewarden.Client;

/// <summary>An invitation to the union's chat group.</summary>
[ChatExtra(ExtraChatType.UnionGroup)]
public sealed class UnionGroupExtra : ExtraInfo
{
    public readonly string groupName, groupId;

    public UnionGroupExtra(JsonNode json) : base(ExtraChatType.UnionGroup)
    {
        (groupName, groupId) = (json.GetString("groupName"), json.GetString("groupId"));
        Msg = Language.GetText("UnionGroup.mssage.msg", groupName);
    }

    public static JsonObject CreateJson() => new()
    {
        [AdditionalChatMgr.TypeKey] = (int)ExtraChatType.UnionGroup, ["groupName"] = UnionData.Instance.MyData.Name,
        ["groupId"] = UnionGroupMgr.Instance.GroupId,
    };

    protected internal override void OnClick() => UnionGroupMgr.Instance.JoinGroupFromChat(this);
}

/// <summary>A union's call for members.</summary>
[ChatExtra(ExtraChatType.UnionRecruit)]
public sealed class UnionRecruitExtra : ExtraInfo
{
    public UnionRecruitExtra(JsonNode json) : base(ExtraChatType.UnionRecruit)
    {
        (UnionId, UnionName, Level, Count) = (json.GetInt("id"), json.GetString("name"), json.GetInt("level"), json.GetInt("count"));
        ApproveType = (UnionApproveType)json.GetInt("joinOp");
        Msg = Language.GetText("UnionRecruit.mssage.msg", UnionName);
    }

    public int UnionId { get; }

    public string UnionName { get; }

    public int Level { get; }

    /// <summary>Of its members.</summary>
    public int Count { get; }

    public UnionApproveType ApproveType { get; }

    public static JsonObject CreateJson()
    {
        UnionInfoData union = UnionData.Instance.MyData;
        return new JsonObject
        {
            [AdditionalChatMgr.TypeKey] = (int)ExtraChatType.UnionRecruit, ["id"] = union.UnionId, ["name"] = union.Name, ["level"] = union.Level,
            ["joinOp"] = (int)union.ApproveType, ["count"] = union.CurrentMeberNum,
        };
    }

    protected internal override void OnClick() => UnionManager.Instance.GetUnionModel().GetUnionRecruit().JoinUnionFromGlobalChat(this);
}

/// <summary>A member asks the union for an item or a card.</summary>
[ChatExtra(ExtraChatType.UnionDotation)]
public sealed class UnionDotationExtraMsg : ExtraInfo
{
    public readonly string msgId, propertyName;
    public readonly long expire;
    public readonly int subKey, num;

    public UnionDotationExtraMsg(JsonNode json) : base(ExtraChatType.UnionDotation)
    {
        (msgId, expire, propertyName) = (json.GetString("msgId"), json.GetLong("expire"), json.GetString("propertyName"));
        (subKey, num) = (json.GetInt("subKey"), json.GetInt("num"));
        Msg = TextOf(propertyName, subKey);
    }

    public override int RowPair => base.RowPair + (propertyName == PropertyNames.GuardCard ? 1 : 0);

    public static string TextOf(string propertyName, int subKey) =>
        Language.GetText("Union.Dotation.Chat.Content", PropertyUtils.GetPropertyNameText(propertyName, subKey));

    public static JsonObject CreateJson(string msgId, long expire, string propertyName, int subKey, int num) => new()
    {
        [AdditionalChatMgr.TypeKey] = (int)ExtraChatType.UnionDotation, ["msgId"] = msgId, ["expire"] = expire, ["propertyName"] = propertyName,
        ["num"] = num, ["subKey"] = subKey,
    };
}

/// <summary>The chat group that the union has on the social platform.</summary>
public sealed class UnionGroupMgr : PlainSingleton<UnionGroupMgr>
{
    /// <summary>Empty while none is bound.</summary>
    public string GroupId => "";

    /// <summary>From the unions' settings.</summary>
    public void ParseBindGroupReward(JsonNode? settings) => EventCenter.Invoke(EventNames.UnionGroupRewardUpdate);

    public void ResetData()
    {
    }

    public void JoinGroupFromChat(UnionGroupExtra extra)
    {
        if (extra.groupId == "" || extra.groupId != GroupId) TopTip.Show(Language.GetText("UnionGroup.skip.unBind"));
    }
}
