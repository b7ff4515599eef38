namespace Tidewarden.Client;

/// <summary>The guide to the first pet.</summary>
public static class PetGuide
{
    static PetGuide() => World.Resetting += () => feedingFinished = false;

    /// <summary>The guide's meal is over, eaten or not.</summary>
    public static bool feedingFinished { get; set; }

    /// <summary>Takes the gift that comes with unlocking the pets: a reward with the first one, or plain gains from a server that has none.</summary>
    public static void SetUnlockResult(JsonNode? gift)
    {
        if (gift.HasKey("reward")) RewardMgr.Instance.GetRewardDisplayInfo(gift).Display();
        else RewardMgr.Instance.SyncPropertyByIncrement(gift);
    }
}
