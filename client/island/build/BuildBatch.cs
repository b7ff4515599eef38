namespace Tidewarden.Client;

/// <summary>What the server has said about purchases that were under way together. Its time decides, not the order of arrival.</summary>
internal sealed class BuildBatch
{
    private double _moneyTime, _lastTime;

    public bool HasPurchase { get; private set; }

    /// <summary>The message whose "money" holds.</summary>
    public JsonNode? WithMoney { get; private set; }

    /// <summary>The part of a message whose "star" holds.</summary>
    public JsonNode? WithStars { get; private set; }

    public JsonNode? Planet { get; private set; }

    /// <summary>The block "next" of the purchase that finished the island.</summary>
    public JsonNode? Next { get; private set; }

    /// <summary>False when a newer word on the island is known already.</summary>
    public bool MarkTime(JsonNode? reply)
    {
        bool accepted = reply.GetRequestRet() == 0;
        double time = TotalStamps.Of(reply);
        HasPurchase |= accepted;
        Next ??= reply.GetJson("next");
        if (time > _moneyTime && (accepted || reply.HasKey("money"))) (_moneyTime, WithMoney) = (time, Having(reply, "money"));

        JsonNode? planet = reply.GetJson("planet");

        // The island's own time is earlier than that of the reward for finishing it, whose cards bring stars as well.
        return (accepted || planet is not null) && TakeIsland(time, planet, planet ?? reply);
    }

    /// <summary>An attack or a help changes buildings and stars too, and an answer that it has overtaken must not undo that.</summary>
    public void MarkPush(JsonNode push) => TakeIsland(TotalStamps.Of(push), push.GetJson("planet"), push.GetJson("planet"));

    private static JsonNode? Having(JsonNode? json, string key) => json.HasKey(key) ? json : null;

    private bool TakeIsland(double time, JsonNode? planet, JsonNode? withStars)
    {
        if (time < _lastTime) return false;
        (_lastTime, Planet, WithStars) = (time, planet ?? Planet, Having(withStars, "star"));
        return true;
    }
}
