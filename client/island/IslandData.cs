namespace Tidewarden.Client;

/// <summary>One island as the server describes it.</summary>
public sealed class IslandData
{
    public int islandId;
    public int shield;

    public void Parse(JsonNode? json)
    {
    }

    public void ParseBuildings(JsonNode? planet, bool isSelf)
    {
    }
}
