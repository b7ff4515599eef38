namespace Tidewarden.Client;

/// <summary>Friends and sharing through the sign-in platform.</summary>
public sealed class PlatformSocialMgr : ComponentSingleton<PlatformSocialMgr>
{
    public PlatformSocialSwitchConfig GetShareSwitchConfig(ShareType type) =>
        new() { IsDefaultSelect = true, IsRewardEnable = type == ShareType.FindIsland };
}
