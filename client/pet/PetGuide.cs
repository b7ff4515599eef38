namespace Tidewarden.Client;

/// <summary>The guide to the first pet.</summary>
public static class PetGuide
{
    /// <summary>Takes the gift that comes with unlocking the pets.</summary>
    public static void SetUnlockResult(JsonNode? gains) => RewardMgr.Instance.SyncPropertyByIncrement(gains);
}
