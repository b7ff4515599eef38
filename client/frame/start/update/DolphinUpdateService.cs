namespace Tidewarden.Client;

/// <summary>The update service of the Tencent build. It never finds a new version.</summary>
public sealed class DolphinUpdateService : ComponentSingleton<DolphinUpdateService>, IUpdateServiceInterface
{
    public bool IsOnCheckingUpdate => false;

    public bool IsOnDownloading => false;

    public float DownloadProgress => 0;

    public VersionInfoOfUpdate? VersionData => null;

    public void StartCheckUpdate(Action<VersionInfoOfUpdate?>? onCheckFinish) => onCheckFinish?.Invoke(null);

    public void StartDownloadNewVersion(Action<bool>? onDownloadFinish) => onDownloadFinish?.Invoke(false);
}
