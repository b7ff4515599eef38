namespace Tidewarden.Client;

/// <summary>The player's mini shields.</summary>
public sealed class MiniShieldData
{
    private readonly List<int> _protectedBuildings = [];

    public bool IsProtected(int buildingNumber) => _protectedBuildings.Contains(buildingNumber);

    public void RemoveShield(int buildingNumber) => _protectedBuildings.Remove(buildingNumber);

    public void ParseData(JsonNode? json)
    {
    }
}
