using Item = pb.MessageCenterMessageItemSubMessage;

namespace Tidewarden.Client;

public enum SubMsgType { Wanted, GoldFish, ElectricEel, Turtle, Octopus, PetStar, Shark, MiniShield = 100 }

/// <summary>A line under a message: what a pet or an item had to do with it.</summary>
public class SubMessageData
{
    public string name = "";

    public virtual Sprite? IconSprite => null;

    public virtual string MsgContent => "";

    public string ShowName => MessageData.Shown(name);

    /// <summary>Kinds that are not known are left out.</summary>
    public static List<SubMessageData> ParseSubMessage(IEnumerable<Item> items, bool isWantedEqualsAttacker) =>
    [
        .. items.Select(item => (SubMsgType)item.SubType switch
        {
            SubMsgType.Wanted => new SubMessageData_Wanted(item, isWantedEqualsAttacker),
            SubMsgType.GoldFish => new SubMessageData_GoldFish(item),
            SubMsgType.ElectricEel => new SubMessageData_ElectricEel(item),
            SubMsgType.Turtle => new SubMessageData_Turtle(item),
            SubMsgType.Octopus => new SubMessageData_Octopus(item),
            SubMsgType.PetStar => new SubMessageData_PetStar(item),
            SubMsgType.Shark => new SubMessageData_Shark(item),
            SubMsgType.MiniShield => new SubMessageData_MiniShield(item),
            _ => (SubMessageData?)null,
        }).OfType<SubMessageData>(),
    ];
}

public abstract class SubMessageData_Pet(Item item) : SubMessageData
{
    public readonly int petID = (int)item.PetId;

    public override Sprite? IconSprite => PetAndPropSpriteAssets.GetSprite((ConfirmMsgType)petID);
}

public sealed class SubMessageData_GoldFish(Item item) : SubMessageData_Pet(item)
{
    public readonly long petAddMoney = item.PetAddMoney;

    public override string MsgContent => Language.GetText("UI.msg.GoldFish", petAddMoney);
}

public sealed class SubMessageData_ElectricEel(Item item) : SubMessageData_Pet(item)
{
    public readonly bool hasShield = item.Shield == 1;

    public override string MsgContent => Language.GetText("UI.msg.ElectricEelAttack");
}

public sealed class SubMessageData_Turtle(Item item) : SubMessageData_Pet(item)
{
    private const int ByTurtle = 2;

    public readonly int defenseType = (int)item.DfType;

    public override string MsgContent => Language.GetText(defenseType == ByTurtle ? "UI.msg.TurtleProtect" : "UI.msg.ShieldProtect");
}

public sealed class SubMessageData_Octopus(Item item) : SubMessageData_Pet(item)
{
    public override string MsgContent => Language.GetText("UI.msg.Octopus");
}

public sealed class SubMessageData_PetStar(Item item) : SubMessageData_Pet(item)
{
    public override string MsgContent => Language.GetText("UI.msg.repairBuilding");
}

public sealed class SubMessageData_Shark(Item item) : SubMessageData_Pet(item)
{
    public override string MsgContent => Language.GetText("UI.msg.SharkAttack");
}
