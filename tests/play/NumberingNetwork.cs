using Tidewarden.Server;

namespace Tidewarden.Play;

/// <summary>Numbers the requests, so that the server can say which of them it holds back.</summary>
internal sealed class NumberingNetwork(IWebTransport network) : IWebTransport
{
    private static int s_count;

    public bool TakesRealTime => network.TakesRealTime;

    public Task<WebAnswer> Send(WebRequest request, CancellationToken abort)
    {
        request.Headers.TryAdd(ServerControl.NumberHeader, $"{Interlocked.Increment(ref s_count)}"); // a repeated request keeps its first number
        return network.Send(request, abort);
    }

    public Task<ISocketLink> Connect(string url, string? origin, CancellationToken abort) => network.Connect(url, origin, abort);
}
