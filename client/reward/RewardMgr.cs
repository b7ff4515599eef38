namespace Tidewarden.Client;

/// <summary>Shows rewards, one at a time.</summary>
public sealed class RewardMgr : ComponentSingleton<RewardMgr>
{
    public bool IsDisplayingReward { get; internal set; }
}
