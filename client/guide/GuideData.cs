namespace Tidewarden.Client;

/// <summary>What guides keep from one showing to the next.</summary>
public sealed class GuideData : LoginSingleton<GuideData>
{
    public MiniShieldGuideData MiniShieldData { get; } = new();

    [OnLogin(LoginStep.Guides)]
    internal static void Begin() => Instance.MiniShieldData.Begin();
}
