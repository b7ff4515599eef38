namespace Tidewarden.Client;

/// <summary>Stands in for the analytics service: events go to the collector of the game's own server.</summary>
public sealed class DesktopAnalytics : PlainSingleton<DesktopAnalytics>, IAnalyticsSdk
{
    private bool _isCollecting;
    private string _userId = "";

    public void SetCollectionEnabled(bool enabled) => _isCollecting = enabled;

    public void SetUserId(string userId) => _userId = userId;

    public void LogEvent(string name, params ReadOnlySpan<(string Name, object Value)> parameters)
    {
        if (_isCollecting)
            CollectorQueue.Instance.Add(CollectorPaths.Analytics, name, [.. parameters, ("user", _userId)]);
    }
}
