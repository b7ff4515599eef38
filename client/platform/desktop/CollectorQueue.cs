namespace Tidewarden.Client;

/// <summary>Gathers the events of the stand-in services and posts them to the collector together. What does not arrive is lost.</summary>
internal sealed class CollectorQueue : PlainSingleton<CollectorQueue>
{
    private const float GatherSeconds = 2, TimeoutSeconds = 20;

    private Form? _gathering;

    /// <summary>The event becomes one line: "NAME key=value key=value".</summary>
    public void Add(string service, string name, IEnumerable<(string Name, object Value)> parameters)
    {
        if (_gathering is null)
        {
            _gathering = [];
            CoroutineProxy.StartWithoutStop(PostSoon(_gathering));
        }

        if (_gathering.Count < CollectorPaths.MostEventsInAPost)
            _gathering.Add(service, string.Join(' ', parameters.Select(pair => $"{pair.Name}={pair.Value}").Prepend(name)));
    }

    private IEnumerator PostSoon(Form events)
    {
        yield return Wait.Seconds(GatherSeconds);
        _gathering = null;
        using WebRequest request = ReportHelper.Post(GameClient.ServerAddress + CollectorPaths.Events, events, TimeoutSeconds);
        yield return request;
    }
}
