using System.Globalization;

namespace Tidewarden.Server;

/// <summary>One entry of a reward: a property's key, an amount, and which piece, pet or skin where there are kinds.</summary>
internal sealed record Prize(string Key, long Amount, int SubKey = 0)
{
    /// <summary>What the entry turned into, such as the contents of a box.</summary>
    public IReadOnlyList<Prize> Inner { get; init; } = [];

    /// <summary>From a table's way of naming it: "money", or "piece-3".</summary>
    public static Prize Parse(string index, long amount) =>
        index.Split('-') is [var key, var subKey, ..]
            ? new Prize(key, amount, int.Parse(subKey, CultureInfo.InvariantCulture))
            : new Prize(index, amount);

    /// <summary>One entry for each kind, in the order of the first ones. For those that hold no <see cref="Inner"/> yet.</summary>
    public static Prize[] Merge(IEnumerable<Prize> prizes) =>
        [.. prizes.GroupBy(prize => (prize.Key, prize.SubKey)).Select(same => same.First() with { Amount = same.Sum(prize => prize.Amount) })];

    public static JsonArray ToJson(IEnumerable<Prize> prizes) => [.. prizes.Select(prize => prize.ToJson())];

    public JsonObject ToJson()
    {
        var json = new JsonObject { ["type"] = Key, ["num"] = Amount, ["param"] = SubKey };
        if (Inner.Count > 0) json["innerReward"] = ToJson(Inner);
        return json;
    }

    public CommonRewardItem ToMessage() =>
        new() { Type = Key, Num = Amount, Param = SubKey, InnerReward = { Inner.Select(prize => prize.ToMessage()) } };
}
