namespace Tidewarden.Client;

/// <summary>The cash king: the player whose head stands over the wheel. Of the three heaps of a raid his is the largest.</summary>
public sealed class StealCashKingInfo(JsonNode? json)
{
    public PlayerBaseData? PlayerData { get; } = json is null ? null : new PlayerBaseData(json);

    public long Money { get; } = json.GetLong("money");
}
