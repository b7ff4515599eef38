namespace Tidewarden.Wire;

/// <summary>Where the collector of reports lies below the server's address, and what the fields of its forms are called.</summary>
public static class CollectorPaths
{
    public const string Root = "collector/";

    /// <summary>These three take one report line, in Base64, as the field <see cref="LineField"/>.</summary>
    public const string Report = Root + "report", PreReport = Root + "pre/report", TestReport = Root + "test/report";

    public const string LineField = "info";

    /// <summary>Takes a field for each event, named after its service.</summary>
    public const string Events = Root + "events";

    public const string Analytics = "analytics", Attribution = "attribution";
    public const int MostEventsInAPost = 200;
}
