namespace Tidewarden.Client;

/// <summary>One share under way.</summary>
public class ShareDataBase(ShareParam param)
{
    public ShareParam Param => param;

    public SocialDestination Destination { get; private set; } = SocialDestination.None;

    public void SetDestination(SocialDestination destination) => Destination = destination;

    // An answer may come after the logout.
    public virtual void OnShareResult(PlatformSocialResult result) => PlatformSocialMgr.Instance.Alive()?.OnShareResult(this, result);

    /// <summary>Called once after a share that has succeeded.</summary>
    public virtual void RecordTaskProgress()
    {
    }
}

/// <summary>One quiet message under way.</summary>
public class QuietMessageDataBase(QuietMessageParam param)
{
    public QuietMessageParam Param => param;

    public SocialDestination Destination { get; private set; } = SocialDestination.Session;

    public void SetDestination(SocialDestination destination) => Destination = destination;

    public void OnQuietResult(PlatformSocialResult result)
    {
        if (PlatformSocialMgr.Instance.Alive() is not { } social) return;
        social.OnQuietResult(this, result);
        param.QuietResultCallback?.Invoke(result);
    }
}
