using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Http;

namespace Tidewarden.UnitTests;

/// <summary>A web server on a free port that answers everything with one handler.</summary>
internal sealed class LoopbackServer : IDisposable
{
    private readonly WebApplication _app;

    public LoopbackServer(RequestDelegate answer)
    {
        WebApplicationBuilder builder = WebApplication.CreateEmptyBuilder(new WebApplicationOptions());
        builder.WebHost.UseKestrelCore().UseUrls("http://127.0.0.1:0");
        _app = builder.Build();
        _app.UseWebSockets().Run(answer);
        _app.StartAsync().Wait();
    }

    public string Url => _app.Urls.Single();

    public string SocketUrl => Url.Replace("http", "ws");

    public void Dispose()
    {
        _app.StopAsync(new CancellationToken(canceled: true)).Wait();
        _app.DisposeAsync().AsTask().Wait();
    }
}
