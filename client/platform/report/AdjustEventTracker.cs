namespace Tidewarden.Client;

/// <summary>The attribution tracker. No service stands behind it: what it is told goes no further than <see cref="Reported"/>.</summary>
public sealed class AdjustEventTracker
{
    /// <summary>The name of each event.</summary>
    public event Action<string>? Reported;

    public void Init(Node root) => Debug.LogWithTag(nameof(AdjustEventTracker), "Init on " + root.Name);

    public void Login() => ReportEvent(nameof(Login), null);

    public void CompleteRegistration() => ReportEvent(nameof(CompleteRegistration), null);

    public void AchieveLevel(int islandId) => ReportEvent(nameof(AchieveLevel), new Dictionary<string, string> { ["level"] = $"{islandId}" });

    public void ReportEvent(string name, IReadOnlyDictionary<string, string>? parameters)
    {
        Debug.LogWithTag(nameof(AdjustEventTracker), parameters is null ? name : $"{name} {string.Join(' ', parameters)}");
        Reported?.Invoke(name);
    }

    /// <summary>A desktop has no advertising ids, so nothing is handed to <see cref="GameManager.SetupAdjustParams"/>.</summary>
    public void ExtractDeviceIDs() { }
}

/// <summary>The device's ids as the attribution service knows them.</summary>
public sealed record AdjustReportParams(string? GoogleAdId, string? Idfa, string? AdjustId, string? TrackerName);
