using System.Net;
using System.Net.WebSockets;

namespace Tidewarden.Engine;

/// <summary>The real network.</summary>
internal sealed class NetworkTransport : IWebTransport
{
    /// <summary>The length that an answer names is believed only so far.</summary>
    private const int MostBytesReserved = 16 << 20;

    public static readonly NetworkTransport Instance = new();

    private readonly Lazy<HttpClient> _direct = new(() => MakeClient(useProxy: false));
    private volatile Lazy<HttpClient> _proxied = MakeProxied();

    /// <summary>
    /// After so long without a word from another computer a socket asks whether it is still there, and gives it as long to answer. An address that
    /// changes ends a line without telling anybody. On loopback only a debugger or a stalled computer would look like that.
    /// </summary>
    public TimeSpan SilenceLimit { get; init; } = TimeSpan.FromSeconds(15);

    public bool TakesRealTime => true;

    // Another thread keeps even the first steps (name look-up, compiling the HTTP stack) out of the frame.
    public Task<WebAnswer> Send(WebRequest request, CancellationToken abort) => OtherThreads.Run(() => Transfer(request, abort)).Unwrap();

    public Task<ISocketLink> Connect(string url, string? origin, CancellationToken abort)
    {
        return Task.Run<ISocketLink>(async () =>
        {
            var address = new Uri(url);
            var socket = new ClientWebSocket();
            try
            {
                if (!string.IsNullOrEmpty(origin)) socket.Options.SetRequestHeader("Origin", origin);
                if (address.IsLoopback)
                {
                    await socket.ConnectAsync(address, _direct.Value, abort);
                }
                else
                {
                    socket.Options.KeepAliveInterval = SilenceLimit;
                    socket.Options.KeepAliveTimeout = SilenceLimit;
                    await socket.ConnectAsync(address, abort); // always a new connection: those that are kept for requests may be dead
                }

                return new NetworkSocketLink(socket);
            }
            catch
            {
                socket.Dispose();
                throw;
            }
        }, abort);
    }

    /// <summary>An aborted transfer goes nowhere, but the frame's half of sending has run once.</summary>
    [WarmUp]
    private static void WarmUp() => Instance.Send(WebRequest.Get("http://localhost/"), new CancellationToken(canceled: true));

    // Callers write their own "Cookie" header and bring their own time-out.
    private static HttpClient MakeClient(bool useProxy) =>
        new(new SocketsHttpHandler { UseProxy = useProxy, UseCookies = false, AutomaticDecompression = DecompressionMethods.All })
        {
            Timeout = Timeout.InfiniteTimeSpan,
        };

    private static Lazy<HttpClient> MakeProxied() => new(() => MakeClient(useProxy: true));

    private HttpClient ClientFor(Uri address) => (address.IsLoopback ? _direct : _proxied).Value;

    private async Task<WebAnswer> Transfer(WebRequest request, CancellationToken abort)
    {
        var address = new Uri(request.Url);
        using var message = new HttpRequestMessage(new HttpMethod(request.Method), address);
        if (request.Body is not null) message.Content = new ByteArrayContent(request.Body);
        foreach ((string name, string value) in request.Headers)
        {
            if (!message.Headers.TryAddWithoutValidation(name, value))
                (message.Content ??= new ByteArrayContent([])).Headers.TryAddWithoutValidation(name, value);
        }

        // Its kept connections may all be dead, and a repeat must not try one after the other. Other transfers may still use the old client.
        if (!address.IsLoopback) abort.Register(() => _proxied = MakeProxied());
        using HttpResponseMessage response = await ClientFor(address).SendAsync(message, HttpCompletionOption.ResponseHeadersRead, abort);
        long expected = response.Content.Headers.ContentLength ?? 0;
        await using Stream stream = await response.Content.ReadAsStreamAsync(abort);
        using var body = new MemoryStream((int)Math.Clamp(expected, 0, MostBytesReserved));
        byte[] chunk = new byte[16 * 1024];
        while (await stream.ReadAsync(chunk, abort) is > 0 and int count)
        {
            body.Write(chunk, 0, count);
            request.ReportProgress(body.Length, expected);
        }

        return new WebAnswer((int)response.StatusCode, body.Length == body.Capacity ? body.GetBuffer() : body.ToArray());
    }
}
