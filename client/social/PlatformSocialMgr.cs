namespace Tidewarden.Client;

/// <summary>Friends and sharing through the sign-in platform.</summary>
/// <remarks>No way to it is open yet, so all fails, but a finished island counts as shared.</remarks>
public sealed class PlatformSocialMgr : ComponentSingleton<PlatformSocialMgr>
{
    private static readonly PlatformSocialResult Failed = new(PlatformSocialResultFlag.Fail);

    /// <summary>What carries quiet messages. Without it they are switched off.</summary>
    internal Func<QuietMessageParam, PlatformSocialResult>? QuietCarrier { get; set; }

    public PlatformSocialSwitchConfig GetQuietSwitchConfig(ShareType type) => QuietCarrier is null ? new() : new(ShareWay.Dialogue);

    public PlatformSocialSwitchConfig GetShareSwitchConfig(ShareType type) =>
        type == ShareType.FindIsland ? new(ShareWay.Either) { IsDefaultSelect = true, IsRewardEnable = true } : new();

    public void Share(ShareParam param) =>
        param.ShareResultCallback?.Invoke(param.Type == ShareType.FindIsland ? new(PlatformSocialResultFlag.Succ) : Failed);

    /// <summary>The large picture of a player of the platform; null where there is none.</summary>
    public void RequestHeadTexture(string platformId, Action<Texture?> callback) => callback(null);

    /// <summary>The player was offered a quiet message of this type, and has declined.</summary>
    public void ReportQuietCancelInGame(ShareType type) => Debug.Log($"Quiet message {type} was cancelled in the game.");

    public void SendQuiet(QuietMessageParam param)
    {
        PlatformSocialResult result = QuietCarrier?.Invoke(param) ?? Failed;
        param.QuietResultCallback?.Invoke(result);
    }
}
