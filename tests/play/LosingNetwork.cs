using Tidewarden.Wire;

namespace Tidewarden.Play;

/// <summary>
/// Loses the answer, and that of the repeat, to every request that has changed something on the server. A game learns what became of
/// it only by asking.
/// </summary>
internal sealed class LosingNetwork(IWebTransport network) : IWebTransport
{
    public bool TakesRealTime => network.TakesRealTime;

    public async Task<WebAnswer> Send(WebRequest request, CancellationToken abort)
    {
        WebAnswer answer = await network.Send(request, abort).ConfigureAwait(false); // the main thread may be waiting for the answer
        if (!request.Url.Contains(ServerDefaults.CgiPath) || request.Headers.ContainsKey(Recall.Header)) return answer;

        // Asks the server whether it has kept the answer. It keeps only those of requests that have changed something.
        var question = new WebRequest(request.Method, request.Url) { Body = request.Body };
        foreach ((string name, string value) in request.Headers.Append(new(Recall.Header, "1")))
            question.Headers[name] = value;
        WebAnswer kept = await network.Send(question, abort).ConfigureAwait(false);
        return kept.Status == Recall.NeverCarriedOut ? answer : throw new IOException("The answer is lost");
    }

    public Task<ISocketLink> Connect(string url, string? origin, CancellationToken abort) => network.Connect(url, origin, abort);
}
