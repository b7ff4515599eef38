namespace Tidewarden.Client;

/// <summary>How one kind of share is offered.</summary>
public sealed class PlatformSocialSwitchConfig
{
    public bool IsDefaultSelect { get; init; }

    public bool IsRewardEnable { get; init; }
}
