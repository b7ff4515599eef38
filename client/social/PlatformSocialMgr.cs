namespace Tidewarden.Client;

/// <summary>Friends and sharing through the sign-in platform. No way to it is open yet, so all fails.</summary>
public sealed class PlatformSocialMgr : ComponentSingleton<PlatformSocialMgr>
{
    private static readonly PlatformSocialResult Failed = new(PlatformSocialResultFlag.Fail);

    /// <summary>What carries quiet messages. Without it they are switched off.</summary>
    internal Func<QuietMessageParam, PlatformSocialResult>? QuietCarrier { get; set; }

    public PlatformSocialSwitchConfig GetQuietSwitchConfig(ShareType type) => QuietCarrier is null ? new() : new(ShareWay.Dialogue);

    public void Share(ShareParam param) => param.ShareResultCallback?.Invoke(Failed);

    public void SendQuiet(QuietMessageParam param)
    {
        PlatformSocialResult result = QuietCarrier?.Invoke(param) ?? Failed;
        param.QuietResultCallback?.Invoke(result);
    }
}
