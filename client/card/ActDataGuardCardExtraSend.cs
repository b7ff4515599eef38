namespace Tidewarden.Client;

/// <summary>The event in which boxes hold more cards.</summary>
[ActivityRecord(ActivityName.GuardCardExtraSend)]
public sealed class ActDataGuardCardExtraSend(JsonNode? json) : ActivityData(json)
{
    private readonly JsonNode? _origin = json.GetJson("origin");

    /// <summary>The cards that a box of the type holds at other times; 0 when the event does not say.</summary>
    public int GetOriginBuyNum(int type) => _origin.GetInt($"{type}");
}
