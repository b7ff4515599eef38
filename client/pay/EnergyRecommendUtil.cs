namespace Tidewarden.Client;

/// <summary>Which pack of energy to offer, by the player's habits.</summary>
public sealed class EnergyRecommendUtil : PlainSingleton<EnergyRecommendUtil>
{
    public void Init(JsonNode? payHabbit)
    {
    }
}
