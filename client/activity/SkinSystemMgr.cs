namespace Tidewarden.Client;

/// <summary>The skins that the player owns and wears.</summary>
public sealed class SkinSystemMgr : ComponentSingleton<SkinSystemMgr>
{
    public int GetUsingSkinId(string type) => 0;

    public bool IsUsingDefaultSkin(string type) => GetUsingSkinId(type) == 0;

    /// <summary>Null for a default skin, which needs no archive.</summary>
    public IOperation? LoadSkin(string type, int skinId) => null;

    public IEnumerator OpenWheelSkinSelector() => UIManager.Instance.OpenWin(WinID.UIWheelSkinSelector);
}
