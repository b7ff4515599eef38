namespace Tidewarden.Client;

/// <summary>The guide to the wheel's skins.</summary>
public static class SkinSystemGuide
{
    /// <summary>Takes the reply to unlocking the skins, with its gift.</summary>
    public static void SetUnlockResult(JsonNode? reply) => RewardMgr.Instance.SyncPropertyByIncrement(reply.GetJson("unlockMsg"));
}
