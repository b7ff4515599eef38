namespace Tidewarden.Client;

/// <summary>The shop's tables, and the way to its page.</summary>
public sealed class ShopMgr : ComponentSingleton<ShopMgr>
{
    /// <summary>The shelf that the player asked for last.</summary>
    public ShopGroupType JumpGroup { get; private set; }

    public void JumpToShop(ShopGroupType type)
    {
        JumpGroup = type;
        if (NavigationMgr.Instance.IsOnAssignPageByPageIndex((int)NavigationPageIndex.Shop)) return;
        UIManager.Instance.CloseAllWinNotBottom();
        NavigationMgr.Instance.JumpToAssignedPage(NavigationPageIndex.Shop);
    }
}
