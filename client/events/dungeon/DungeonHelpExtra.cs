namespace Tidewarden.Client;

/// <summary>A call for help against the sea monster, in the chat.</summary>
[ChatExtra(ExtraChatType.DungeonHelp)]
public sealed class DungeonHelpExtra : ExtraInfo
{
    public readonly string dungeonId;
    public readonly int friendId;
    public readonly long remainHp, totalHp;

    public DungeonHelpExtra(JsonNode json) : base(ExtraChatType.DungeonHelp)
    {
        (dungeonId, friendId, remainHp, totalHp) = (json.GetString("dungeonId"), json.GetInt("friendId"), json.GetLong("remainHp"), json.GetLong("totalHp"));
        Msg = Language.GetText("UnionGroup.extra.msg.dungeonhelp");
    }

    public static JsonObject CreateJson()
    {
        (string id, long remainHp, long totalHp) = DungeonMgr.Instance.CurrentBattle;
        return new JsonObject
        {
            [AdditionalChatMgr.TypeKey] = (int)ExtraChatType.DungeonHelp, ["dungeonId"] = id, ["friendId"] = Global.userData.uid,
            ["remainHp"] = remainHp, ["totalHp"] = totalHp,
        };
    }

    protected internal override void OnClick() => CoroutineProxy.Start(JumpInfoHelper.Jump(JumpType.DungeonFriendList));
}
