namespace Tidewarden.Client;

/// <summary>The seal event. It has no entrance: it is met on the wheel.</summary>
[ActivityRecord(WheelSealMgr.ActivityId)]
public sealed class ActDataSeal(JsonNode? json) : ActivityData(json)
{
    public override void OnInitData() => WheelSealMgr.Instance.InitWheel(this);
}

/// <summary>The message center's line about a seal on the player's wheel.</summary>
[MessageKind(MessageDataType.WheelSealed)]
public sealed class MessageData_WheelSealed : MessageData
{
    public MessageData_WheelSealed(pb.MessageCenterMessageItem item) : base(item, parseSubMessages: false)
    {
        iconKey = "seal";
        msg = Language.GetText("UI.msg.seal");
    }
}
