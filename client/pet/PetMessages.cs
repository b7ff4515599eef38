using pb;

namespace Tidewarden.Client;

[MessageKind(MessageDataType.Pet)]
public sealed class MessageData_Pet : MessageData
{
    public MessageData_Pet(MessageCenterMessageItem item) : base(item, parseSubMessages: true) => iconKey = "pet";
}

/// <summary>The player's own starfish has mended a building.</summary>
[MessageKind(MessageDataType.PetRepair)]
public sealed class MessageData_PetRepair : MessageData
{
    public MessageData_PetRepair(MessageCenterMessageItem item) : base(item, parseSubMessages: true) =>
        (iconKey, SenderBaseData, msg) = ("repair", Global.userData.BaseData, Language.GetText("UI.msg.repairBuilding"));
}
