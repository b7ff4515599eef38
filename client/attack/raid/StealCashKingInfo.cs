namespace Tidewarden.Client;

/// <summary>The cash king: the richest player whom the server offers for a raid.</summary>
public sealed class StealCashKingInfo(JsonNode? json)
{
    public PlayerBaseData? PlayerData { get; } = json is null ? null : new PlayerBaseData(json);

    public long Money { get; } = json.GetLong("money");
}
