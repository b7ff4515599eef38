namespace Tidewarden.Client;

/// <summary>
/// Marks a static method that carries out in its feature what a scene's reward brings. It takes a <see cref="SceneReward"/>, and is also told of
/// a refusal. Only what is more than counted properties needs one: those are shown and added by themselves.
/// </summary>
[AttributeUsage(AttributeTargets.Method, AllowMultiple = true)]
public sealed class SceneRewardAttribute(string scene) : Attribute
{
    public string Scene => scene;
}

/// <summary>The server's answer to a claim.</summary>
/// <param name="Data">Holds the scene's own keys, such as "petData".</param>
/// <param name="Info">What would be shown.</param>
public sealed record SceneReward(SceneSubsidyData Offer, bool IsSuccess, JsonNode? Data, RewardDisplayInfo Info)
{
    /// <summary>Switched off by a feature that shows the reward itself.</summary>
    public bool DefaultDisplayReward { get; set; } = true;
}
