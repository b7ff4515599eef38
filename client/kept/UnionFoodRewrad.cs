namespace Tidewarden.Client;

/// <summary>What a dinner of the union has brought: its three ingredients.</summary>
public sealed class UnionFoodRewrad
{
    public int AftEnergy { get; private set; }

    public int GoodMood { get; private set; }

    public int Seasoning { get; private set; }

    /// <summary>What it was read from.</summary>
    public JsonNode? Data { get; private set; }

    public void SetData(JsonNode? json)
    {
        Data = json;
        JsonNode? reward = json.GetJson("reward");
        AftEnergy = reward.GetInt("aftEnergy");
        GoodMood = reward.GetInt("goodMood");
        Seasoning = reward.GetInt("seasoning");
    }
}
