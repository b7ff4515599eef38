using System.Diagnostics;
using Tidewarden.Server;

namespace Tidewarden.Play;

/// <summary>
/// Holds a frame back until the race server has read all that the client sent, and the client all that the server wrote. Loopback takes
/// real time, in which a stepped clock would run through every time-out.
/// </summary>
internal sealed class RaceWire
{
    /// <summary>After this, bytes count as lost: datagrams may be.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(3);

    private readonly Dictionary<NetworkPlainSocket, Account> _accounts = [];

    /// <summary>Waits until both ends have read everything. Call it right after <see cref="GameServer.CatchUp"/>.</summary>
    public void Settle(GameServer? server)
    {
        if (Web.PlainSockets.Count == 0 && _accounts.Count == 0) return;
        foreach (NetworkPlainSocket closed in _accounts.Keys.Where(socket => socket.IsDisposed).ToArray())
            _accounts.Remove(closed);
        NetworkPlainSocket[] sockets = [.. Web.PlainSockets.Where(socket => !socket.IsDisposed)];
        foreach (NetworkPlainSocket socket in sockets)
        {
            _accounts.TryAdd(socket, new Account(socket, server));
            WaitUntil(() => !socket.IsConnecting);
        }

        WaitUntil(() => _accounts.Values.Count(account => !account.IsReadBy(server)) == 0, server is null ? null : server.CatchUp);
        foreach (Account account in _accounts.Values)
        {
            WaitUntil(account.HasArrived);
            account.Close();
        }
    }

    private static void WaitUntil(Func<bool> condition, Action? meanwhile = null)
    {
        long start = Stopwatch.GetTimestamp();
        var spinner = new SpinWait();
        while (!condition() && Stopwatch.GetElapsedTime(start) < Patience)
        {
            spinner.SpinOnce();
            meanwhile?.Invoke();
        }
    }

    private sealed class Account(NetworkPlainSocket socket, GameServer? firstServer)
    {
        private long _read;
        private long _written;
        private bool _hungUp;

        private bool IsDead => socket.IsDisposed || (socket.IsStream && !socket.IsConnected);

        public bool IsReadBy(GameServer? server)
        {
            RaceTraffic traffic = server?.TakeRaceTraffic(socket.IsStream, socket.LocalPort) ?? default;
            _read += traffic.Read;
            _written += traffic.Written;
            _hungUp |= traffic.HungUp || (socket.IsStream && server != firstServer);
            return _read >= socket.BytesSent || server is null || _hungUp || IsDead;
        }

        public bool HasArrived() => IsDead || (socket.BytesReceived >= _written && !_hungUp);

        public void Close()
        {
            _read = socket.BytesSent;
            _written = socket.BytesReceived;
        }
    }
}
