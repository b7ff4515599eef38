using System.Net;
using System.Net.Sockets;

namespace Tidewarden.UnitTests;

/// <summary>The router between a game and its server.</summary>
public sealed class Relay : IDisposable
{
    private readonly IPEndPoint _server;
    private readonly TcpListener _listener;
    private readonly List<Line> _lines = [];

    /// <summary>It listens where the server does, on a port of its own.</summary>
    public Relay(IPEndPoint server)
    {
        _server = server;
        _listener = new TcpListener(server.Address, 0);
        _listener.Start();
        _ = Accept();
    }

    public string Address => $"http://{_listener.LocalEndpoint}/";

    /// <summary>As after a change of address: nothing comes through the open lines any more, and neither end is told. New ones work.</summary>
    public void ForgetLines()
    {
        lock (_lines) _lines.ForEach(static line => line.IsForgotten = true);
    }

    public void Dispose()
    {
        _listener.Dispose();
        lock (_lines) _lines.ForEach(static line => line.Dispose());
    }

    private async Task Accept()
    {
        try
        {
            while (true)
            {
                var line = new Line(await _listener.AcceptTcpClientAsync().ConfigureAwait(false), new TcpClient());
                lock (_lines) _lines.Add(line);
                _ = line.Carry(_server);
            }
        }
        catch (Exception end) when (end is SocketException or ObjectDisposedException)
        {
            // The test is over.
        }
    }

    private sealed class Line(TcpClient game, TcpClient server) : IDisposable
    {
        public volatile bool IsForgotten;

        public async Task Carry(IPEndPoint address)
        {
            await server.ConnectAsync(address).ConfigureAwait(false);
            await Task.WhenAny(Carry(game, server), Carry(server, game)).ConfigureAwait(false);
            if (!IsForgotten) Dispose();
        }

        public void Dispose()
        {
            game.Dispose();
            server.Dispose();
        }

        private async Task Carry(TcpClient from, TcpClient to)
        {
            byte[] chunk = new byte[16 * 1024];
            try
            {
                while (await from.GetStream().ReadAsync(chunk).ConfigureAwait(false) is > 0 and int count)
                    if (!IsForgotten) await to.GetStream().WriteAsync(chunk.AsMemory(0, count)).ConfigureAwait(false);
            }
            catch (Exception end) when (end is IOException or ObjectDisposedException or InvalidOperationException)
            {
                // One of the ends has hung up.
            }
        }
    }
}
