namespace Tidewarden.Client;

/// <summary>The share of a shot, which is posted to the player whom it concerns if there is one.</summary>
public abstract class AttackShareDataFacebook(ShareParam param, PlatformSocialHandlerFacebook handler) : ShareDataBase(param), IFacebookShareData
{
    public void ShareToFacebook()
    {
        if (Param.ExtraData is AttackResultData result) handler.ShareFeed(this, RecipientOf(result));
        else handler.ShareLink(this);
    }

    public void OnFacebookShareResult(SocialSdkResult result) => handler.OnFacebookShareResult(this, result);

    protected abstract string RecipientOf(AttackResultData result);
}

/// <summary>Goes to the owner of the building.</summary>
public sealed class DestroyedShareDataFacebook(ShareParam param, PlatformSocialHandlerFacebook handler) : AttackShareDataFacebook(param, handler)
{
    protected override string RecipientOf(AttackResultData result) => result.targetIslandData.platformUid;
}

/// <summary>Goes to whoever put up the bounty.</summary>
public sealed class WantedInShareDataFacebook(ShareParam param, PlatformSocialHandlerFacebook handler) : AttackShareDataFacebook(param, handler)
{
    protected override string RecipientOf(AttackResultData result) => result.wantedSrcUid;
}
