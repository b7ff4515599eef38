namespace Tidewarden.Client;

/// <summary>A store's own way of finding and fetching a new version from inside the game.</summary>
public interface IUpdateServiceInterface
{
    bool IsOnCheckingUpdate { get; }

    bool IsOnDownloading { get; }

    /// <summary>From 0 to 1.</summary>
    float DownloadProgress { get; }

    VersionInfoOfUpdate? VersionData { get; }

    void StartCheckUpdate(Action<VersionInfoOfUpdate?>? onCheckFinish);

    void StartDownloadNewVersion(Action<bool>? onDownloadFinish);
}
