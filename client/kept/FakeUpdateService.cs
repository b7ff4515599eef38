namespace Tidewarden.Client;

/// <summary>An update service for trying the upgrade out: it always has a new version, whose download never arrives.</summary>
public sealed class FakeUpdateService : Component, IUpdateServiceInterface
{
    private const float DownloadSeconds = 20;

    public bool IsOnCheckingUpdate { get; private set; }

    public bool IsOnDownloading { get; private set; }

    public float DownloadProgress { get; private set; }

    public VersionInfoOfUpdate? VersionData { get; private set; }

    public void StartCheckUpdate(Action<VersionInfoOfUpdate?>? onCheckFinish)
    {
        IsOnCheckingUpdate = true;
        VersionData = new VersionInfoOfUpdate { version = "1.3.6", newVersionDesc = "From Fake VersionInfo|Fake2", isNeedUpdate = true };
        After(0.5f, () =>
        {
            onCheckFinish?.Invoke(VersionData);
            IsOnCheckingUpdate = false;
        });
    }

    public void StartDownloadNewVersion(Action<bool>? onDownloadFinish)
    {
        IsOnDownloading = true;
        Tween.To(0f, 1f, DownloadSeconds, share => DownloadProgress = share).Eased(Ease.Linear).For(this);
    }
}
