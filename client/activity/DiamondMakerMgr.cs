namespace Tidewarden.Client;

/// <summary>The diamond maker.</summary>
public sealed class DiamondMakerMgr : ComponentSingleton<DiamondMakerMgr>
{
    /// <summary>Takes its element of the list of activities.</summary>
    public void ParseConfig(JsonNode? element)
    {
    }
}
