namespace Tidewarden.Client;

/// <summary>The player's mini shields.</summary>
public sealed class MiniShieldData
{
    public void ParseData(JsonNode? json)
    {
    }
}
