using pb;

namespace Tidewarden.Client;

/// <summary>A pet has come to live with the player.</summary>
[MessageKind(MessageDataType.Pet)]
public sealed class MessageData_Pet : MessageData_Notice
{
    public MessageData_Pet(MessageCenterMessageItem item) : base(item)
    {
        iconKey = "pet";
        msg = Language.GetText("UI.msg.newPet", Language.GetText("Pet.name" + item.SubType));
        SignAs("UI.FreeSpins.Boom");
    }
}

/// <summary>The player's own starfish has mended a building.</summary>
[MessageKind(MessageDataType.PetRepair)]
public sealed class MessageData_PetRepair : MessageData
{
    public MessageData_PetRepair(MessageCenterMessageItem item) : base(item, parseSubMessages: true)
    {
        iconKey = "repair";
        SenderBaseData = Global.userData.BaseData;
        msg = Language.GetText("UI.msg.repairBuilding");
    }
}
