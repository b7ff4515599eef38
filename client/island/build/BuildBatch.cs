namespace Tidewarden.Client;

/// <summary>What the server has said about purchases that were under way together. Its time decides, not the order of arrival.</summary>
internal sealed class BuildBatch
{
    private double _moneyTime, _lastTime;

    public bool HasPurchase { get; private set; }

    public long? Money { get; private set; }

    public long? Stars { get; private set; }

    public JsonNode? Planet { get; private set; }

    /// <summary>The block "next" of the purchase that finished the island.</summary>
    public JsonNode? Next { get; private set; }

    /// <summary>False when a newer word on the island is known already.</summary>
    public bool MarkTime(JsonNode? reply)
    {
        bool accepted = reply.GetRequestRet() == 0;
        double time = reply.GetDouble("_t");
        HasPurchase |= accepted;
        Next ??= reply.GetJson("next");
        if (time > _moneyTime && (accepted || reply.HasKey("money"))) (_moneyTime, Money) = (time, Amount(reply, "money"));

        JsonNode? planet = reply.GetJson("planet");
        return (accepted || planet is not null) && TakeIsland(time, planet, accepted ? reply : planet);
    }

    /// <summary>An attack changes buildings and stars too, and an answer that it has overtaken must not undo that.</summary>
    public void MarkAttack(JsonNode push) => TakeIsland(push.GetDouble("_t", _lastTime), push.GetJson("planet"), push.GetJson("planet"));

    private static long? Amount(JsonNode? json, string key) => json.HasKey(key) ? json.GetLong(key) : null;

    private bool TakeIsland(double time, JsonNode? planet, JsonNode? withStars)
    {
        if (time < _lastTime) return false;
        (_lastTime, Planet, Stars) = (time, planet ?? Planet, Amount(withStars, "star"));
        return true;
    }
}
