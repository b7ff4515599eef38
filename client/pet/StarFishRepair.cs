using System.Globalization;

namespace Tidewarden.Client;

/// <summary>A building, counted from 0, that the starfish takes from one health to another.</summary>
/// <param name="LevelTo">0 leaves its level alone.</param>
public sealed record StarFishRepair(int Index, float HpFrom, float HpTo, int LevelTo = 0)
{
    public StarFishRepair(pb.PetRecoveryBuild build) : this((int)build.BuildNo - 1, build.BuildPreHp, build.BuildHp, (int)build.BuildLv)
    {
    }

    /// <summary>Reads an object that has, under each building's number from 1, its health before and after. Other members are left out.</summary>
    public static IEnumerable<StarFishRepair> AllOf(JsonObject repairs)
    {
        foreach ((string key, JsonNode? healths) in repairs)
        {
            if (!int.TryParse(key, CultureInfo.InvariantCulture, out int number)) continue;
            if (healths is JsonArray and [var from, var to, ..] && IsNumber(from) && IsNumber(to))
                yield return new StarFishRepair(number - 1, JsonUtils.ToFloat(from), JsonUtils.ToFloat(to));
        }
    }

    private static bool IsNumber(JsonNode? node) => node?.GetValueKind() == System.Text.Json.JsonValueKind.Number;
}
