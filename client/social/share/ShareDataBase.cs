namespace Tidewarden.Client;

/// <summary>One share under way.</summary>
public class ShareDataBase(ShareParam param)
{
    public ShareParam Param => param;

    public virtual void OnShareResult(PlatformSocialResult result) => param.ShareResultCallback?.Invoke(result);

    /// <summary>Called once after a share that has succeeded.</summary>
    public virtual void RecordTaskProgress()
    {
    }
}

/// <summary>A share that knows how it is posted on Facebook.</summary>
public interface IFacebookShareData
{
    void ShareToFacebook();

    void OnFacebookShareResult(SocialSdkResult result);
}

/// <summary>Posts shares on Facebook.</summary>
public abstract class PlatformSocialHandlerFacebook
{
    /// <summary>To the player's own space.</summary>
    public abstract void ShareLink(ShareDataBase data);

    /// <summary>To one other user.</summary>
    public abstract void ShareFeed(ShareDataBase data, string platformUid);

    public abstract void OnFacebookShareResult(ShareDataBase data, SocialSdkResult result);
}
