namespace Tidewarden.Client;

/// <summary>The handbook of finished islands, which upgrade the wheel.</summary>
public sealed class HandbookMgr : ComponentSingleton<HandbookMgr>
{
    public void CheckUpgradeWheel(int level)
    {
    }
}
