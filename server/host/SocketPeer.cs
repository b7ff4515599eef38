using System.Net.WebSockets;
using System.Threading.Channels;
using Microsoft.AspNetCore.Http;

namespace Tidewarden.Server;

/// <summary>One websocket connection. What a transaction sends leaves only after its commit.</summary>
internal sealed class SocketPeer
{
    public const int MaxFrameBytes = 16 << 10;

    private const int MaxWaitingFrames = 1024;
    private static readonly TimeSpan TimeToSignIn = TimeSpan.FromSeconds(10);
    private static readonly TimeSpan TimeToLeave = TimeSpan.FromSeconds(2);

    private readonly Channel<(byte[] Bytes, WebSocketMessageType Type)> _outbox =
        Channel.CreateBounded<(byte[], WebSocketMessageType)>(MaxWaitingFrames);
    private readonly CancellationTokenSource _cutOff;
    private readonly Game _game;
    private volatile bool _closing;
    private volatile int _sent;
    private volatile int _handled;

    private SocketPeer(Game game, CancellationTokenSource cutOff)
    {
        _game = game;
        _cutOff = cutOff;
    }

    /// <summary>The player who has proved to be at the other end; 0 until then.</summary>
    public int Uid { get; private set; }

    /// <summary>When it last sent something, by its feature's clock.</summary>
    public long HeardAt { get; set; }

    /// <summary>The frames that have been dealt with.</summary>
    public int Handled => _handled;

    public static async Task Serve(HttpContext http, ISocketFeature feature, Game game)
    {
        if (!http.WebSockets.IsWebSocketRequest)
        {
            http.Response.StatusCode = StatusCodes.Status400BadRequest;
            return;
        }

        using var cutOff = new CancellationTokenSource(TimeToSignIn);
        var peer = new SocketPeer(game, cutOff);
        if (game.Options.UtcNow != null) game.Sockets.Watch(http.Request, peer);
        try
        {
            using WebSocket socket = await http.WebSockets.AcceptWebSocketAsync();
            Task sending = UntilGone(peer.SendAll(socket));
            await UntilGone(peer.ReceiveAll(socket, feature));
            peer.TryTransact(feature, () => feature.Closed(peer));
            peer.Drop();
            await sending;
        }
        finally
        {
            game.Sockets.Forget(peer);
        }
    }

    public void SignIn(int uid)
    {
        Uid = uid;
        if (!_closing) _cutOff.CancelAfter(Timeout.InfiniteTimeSpan);
    }

    public void SendText(byte[] utf8) => Send(utf8, WebSocketMessageType.Text);

    public void SendBinary(byte[] bytes) => Send(bytes, WebSocketMessageType.Binary);

    /// <summary>What was sent before still arrives.</summary>
    public void Close() => _game.AfterCommit(Drop);

    public void Drop()
    {
        lock (_outbox)
        {
            _closing = true;
            if (_outbox.Writer.TryComplete()) _cutOff.CancelAfter(TimeToLeave);
        }
    }

    public bool IsQuiet(int sentByClient, int receivedByClient) => _handled >= sentByClient && receivedByClient >= _sent && !_closing;

    private static async Task UntilGone(Task work)
    {
        try
        {
            await work;
        }
        catch (Exception gone) when (gone is WebSocketException or OperationCanceledException or IOException)
        {
            // The peer has left, broke the protocol or was cut off: the connection ends either way.
        }
    }

    /// <summary>A bug is logged with the player, and the connection goes on.</summary>
    private void TryTransact(ISocketFeature feature, Action work)
    {
        try
        {
            _game.Transact(work);
        }
        catch (Exception bug)
        {
            _game.Report(Uid == 0 ? feature.SocketPath : $"{feature.SocketPath} of player {Uid}", bug);
        }
    }

    private void Send(byte[] bytes, WebSocketMessageType type)
    {
        _game.AfterCommit(() =>
        {
            if (_outbox.Writer.TryWrite((bytes, type))) _sent++;
            else Drop();
        });
    }

    private async Task SendAll(WebSocket socket)
    {
        try
        {
            await foreach ((byte[] bytes, WebSocketMessageType type) in _outbox.Reader.ReadAllAsync())
                await socket.SendAsync(bytes, type, endOfMessage: true, _cutOff.Token);
            await socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, _cutOff.Token);
        }
        finally
        {
            Drop(); // else the player would count as online, and hear nothing more
        }
    }

    private async Task ReceiveAll(WebSocket socket, ISocketFeature feature)
    {
        var buffer = new byte[MaxFrameBytes + 1];
        int length = 0;
        while (true)
        {
            ValueWebSocketReceiveResult part = await socket.ReceiveAsync(buffer.AsMemory(length), _cutOff.Token);
            length += part.Count;
            if (part.MessageType == WebSocketMessageType.Close || length > MaxFrameBytes) return;
            if (!part.EndOfMessage) continue;

            byte[] frame = buffer[..length];
            length = 0;
            TryTransact(feature, () =>
            {
                if (!_closing) feature.Received(this, frame);
            });
            _handled++;
        }
    }
}
