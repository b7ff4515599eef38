using System.Net;
using System.Net.Sockets;
using Microsoft.AspNetCore.Hosting.Server;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;
using Microsoft.AspNetCore.Server.Kestrel.Core;
using Microsoft.AspNetCore.Server.Kestrel.Transport.Sockets;
using Microsoft.Extensions.Logging.Abstractions;
using Microsoft.Extensions.Options;

namespace Tidewarden.Server;

/// <summary>The web server alone, without the framework's host: that starts slowly, reads settings files and takes over signals.</summary>
internal sealed class WebHost : IHttpApplication<HttpContext>, IDisposable
{
    public const int MaxBodyBytes = 64 << 10;

    private readonly KestrelServer _server;
    private readonly RequestDelegate _route;

    public WebHost(ServerOptions options, RequestDelegate route)
    {
        _route = route;
        var kestrel = new KestrelServerOptions { AddServerHeader = false };
        kestrel.Limits.MaxRequestBodySize = MaxBodyBytes;
        kestrel.Limits.MaxRequestHeadersTotalSize = 16 << 10;
        kestrel.Limits.RequestHeadersTimeout = TimeSpan.FromSeconds(10);
        kestrel.Limits.MaxConcurrentConnections = 256;
        kestrel.Limits.MaxConcurrentUpgradedConnections = 256;
        ListenOptions listener = null!;
        kestrel.Listen(options.Listen, options.Port, made =>
        {
            listener = made;
            made.Protocols = HttpProtocols.Http1;
        });

        // A request is read, answered and sent by one thread: handing it on twice costs more than the answer does.
        var transport = new SocketTransportOptions { MaxReadBufferSize = 64 << 10, UnsafePreferInlineScheduling = true };
        var sockets = new SocketTransportFactory(Options.Create(transport), NullLoggerFactory.Instance);
        _server = new KestrelServer(Options.Create(kestrel), sockets, NullLoggerFactory.Instance);
        try
        {
            Task.Run(() => _server.StartAsync(this, CancellationToken.None)).GetAwaiter().GetResult();
        }
        catch (Exception failure) when (failure is IOException or SocketException)
        {
            _server.Dispose();

            // A port may be refused though nobody listens on it: some systems keep whole ranges for themselves.
            string message = failure is SocketException
                ? $"Cannot listen on port {options.Port} of {options.Listen}: {failure.Message}."
                : $"Port {options.Port} is taken: close the other Tidewarden, or choose another port with --port.";
            throw new ServerStartException(message, failure) { Fault = StartFault.PortTaken };
        }

        Port = listener.IPEndPoint!.Port;
        bool everywhere = options.Listen.Equals(IPAddress.Any) || options.Listen.Equals(IPAddress.IPv6Any);
        Address = $"http://{new IPEndPoint(everywhere ? IPAddress.Loopback : options.Listen, Port)}/";
    }

    public int Port { get; }

    public string Address { get; }

    public HttpContext CreateContext(IFeatureCollection contextFeatures) => new DefaultHttpContext(contextFeatures);

    public Task ProcessRequestAsync(HttpContext context) => _route(context);

    public void DisposeContext(HttpContext context, Exception? exception)
    {
    }

    public void Dispose() => _server.Dispose();
}
