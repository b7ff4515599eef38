namespace Tidewarden.Client;

/// <summary>The jumps to the shop's groups.</summary>
internal static class ShopJumps
{
    [Jump(JumpType.Shop)]
    [Jump(JumpType.ShopEnergy)]
    [Jump(JumpType.ShopMoney)]
    [Jump(JumpType.ShopItem)]
    [Jump(JumpType.ShopDiamond)]
    [Jump(JumpType.ShopGuardCardBox)]
    private static void ToShop(JumpType type) => ShopMgr.Instance.JumpToShop(type switch
    {
        JumpType.ShopEnergy => ShopGroupType.Energy,
        JumpType.ShopMoney => ShopGroupType.Money,
        JumpType.ShopItem => ShopGroupType.Prop,
        JumpType.ShopDiamond => ShopGroupType.Diamond,
        JumpType.ShopGuardCardBox => ShopGroupType.GuardCardBox,
        _ => ShopGroupType.AdBox,
    });
}
