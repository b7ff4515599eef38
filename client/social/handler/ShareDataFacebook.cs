namespace Tidewarden.Client;

/// <summary>A share that knows how it is posted on the platform.</summary>
public interface IFacebookShareData
{
    void ShareToFacebook();

    void OnFacebookShareResult(SocialSdkResult result);
}

public interface IFacebookQuietData
{
    void OnFacebookQuietResult(SocialSdkResult result);
}

/// <summary>A link in the player's own space, unless a kind of share has somebody to address.</summary>
public class ShareDataFacebook(ShareParam param, PlatformSocialHandlerFacebook handler) : ShareDataBase(param), IFacebookShareData
{
    /// <summary>Null for the player's own space; empty lets the player choose.</summary>
    protected virtual string? Addressee => null;

    public void ShareToFacebook()
    {
        if (Addressee is { } platformUid) handler.ShareFeed(this, platformUid);
        else handler.ShareLink(this);
    }

    public void OnFacebookShareResult(SocialSdkResult result) => handler.OnFacebookShareResult(this, result);
}

internal sealed class InviteShareDataFacebook(ShareParam param, PlatformSocialHandlerFacebook handler) : ShareDataFacebook(param, handler)
{
    public override void OnShareResult(PlatformSocialResult result) => PlatformSocialMgr.Instance.Alive()?.OnInviteResult(Param, Destination, result);
}

internal sealed class HelpKillBossShareDataFacebook(ShareParam param, PlatformSocialHandlerFacebook handler) : ShareDataFacebook(param, handler)
{
    protected override string? Addressee => Global.currentFriendsHeadData?.platformId;
}

internal sealed class PuzzleOnlineShareDataFacebook(ShareParam param, PlatformSocialHandlerFacebook handler) : ShareDataFacebook(param, handler)
{
    protected override string Addressee => "";
}

/// <summary>An invitation by request, whose recipients the player chooses.</summary>
internal sealed class InviteDataFacebook(ShareParam param, PlatformSocialHandlerFacebook handler)
{
    public ShareParam Param => param;

    public void OnRequestCallback(SocialSdkResult result) => handler.OnInviteRequestResult(this, result);
}

internal sealed class QuietMessageDataFacebook(QuietMessageParam param, PlatformSocialHandlerFacebook handler)
    : QuietMessageDataBase(param), IFacebookQuietData
{
    public void OnFacebookQuietResult(SocialSdkResult result) => handler.OnFacebookQuietResult(this, result);
}
