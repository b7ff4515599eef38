namespace Tidewarden.Client;

/// <summary>Stands in for the attribution service: events go to the collector of the game's own server, and its ids are made up.</summary>
public sealed class DesktopAttribution : Component, IAttributionSdk
{
    private AttributionConfig? _config;

    public string DeviceId => MadeUpId("attribution").ToString("N");

    public string? TrackerName => "Desktop";

    public string Idfa => MadeUpId("advertising").ToString().ToUpperInvariant();

    void IAttributionSdk.Start(AttributionConfig config) => _config = config;

    public void Track(AttributionEvent tracked)
    {
        if (_config is null) return;
        if (_config.IsVerbose) Debug.LogWithTag(nameof(DesktopAttribution), tracked.Name);
        CollectorQueue.Instance.Add(CollectorPaths.Attribution, tracked.Name,
        [
            .. tracked.CallbackParameters.Select(pair => (pair.Key, (object)pair.Value)),
            ("event", tracked.Token), ("app", _config.AppToken), ("environment", _config.IsProduction ? "production" : "sandbox"),
        ]);
    }

    public void TrackAdRevenue(string source, string payload)
    {
        if (_config is not null)
            CollectorQueue.Instance.Add(CollectorPaths.Attribution, "AdRevenue", [("source", source), ("payload", payload)]);
    }

    public void GetGoogleAdId(Action<string> answer) => DesktopPhone.Later(() => answer(MadeUpId("advertising").ToString()));

    // The same in every run, and no way back to the device's id, which proves who a guest is.
    private static Guid MadeUpId(string purpose) => new(Utils.StringToMD5(purpose + NativeInterface.deviceUniqueIdentifier));
}
