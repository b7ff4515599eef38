namespace Tidewarden.Client;

/// <summary>What the game asks of the attribution service, which is a component of the manager root. Answers come on the main thread.</summary>
public interface IAttributionSdk
{
    string DeviceId { get; }

    /// <summary>Where the installation came from; null while the service does not know.</summary>
    string? TrackerName { get; }

    /// <summary>The advertising id of an iPhone.</summary>
    string Idfa { get; }

    void Start(AttributionConfig config);

    void Track(AttributionEvent tracked);

    /// <summary>An ad has earned something.</summary>
    /// <param name="source">The service that showed it.</param>
    /// <param name="payload">JSON, in that service's own terms.</param>
    void TrackAdRevenue(string source, string payload);

    /// <summary>The advertising id of an Android phone; it comes later.</summary>
    void GetGoogleAdId(Action<string> answer);
}

public sealed record AttributionConfig(string AppToken, bool IsProduction, bool IsVerbose);

/// <param name="Name">For whoever reads the reports; the service goes by the token.</param>
public sealed record AttributionEvent(string Token, string Name, IReadOnlyList<KeyValuePair<string, string>> CallbackParameters);
