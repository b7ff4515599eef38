namespace Tidewarden.Client;

/// <summary>The handbook of finished islands, which upgrade the wheel.</summary>
public sealed class HandbookMgr : ComponentSingleton<HandbookMgr>
{
    /// <summary>The islands that are lit, which is the wheel's level.</summary>
    public int LightenNum { get; private set; }

    public void SetLoginLightPlant(JsonNode? wheel) => LightenNum = Math.Max(0, wheel.GetInt("lightPlanet"));

    public void CheckUpgradeWheel(int level)
    {
    }

    /// <summary>Picks the building to show from the player's island.</summary>
    public void SetLoginData()
    {
    }
}
