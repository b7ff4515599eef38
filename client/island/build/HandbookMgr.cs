namespace Tidewarden.Client;

/// <summary>The handbook of finished islands, which upgrade the wheel.</summary>
public sealed class HandbookMgr : ComponentSingleton<HandbookMgr>
{
    public void CheckUpgradeWheel(int level)
    {
    }

    /// <summary>Picks the building to show from the player's island.</summary>
    public void SetLoginData()
    {
    }
}
