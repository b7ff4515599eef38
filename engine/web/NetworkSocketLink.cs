using System.Net.WebSockets;
using System.Text;

namespace Tidewarden.Engine;

internal sealed class NetworkSocketLink(WebSocket socket) : ISocketLink
{
    private readonly byte[] _chunk = new byte[8 * 1024];
    private readonly byte[] _outgoing = new byte[1024];

    public Task Send(SocketFrame frame, CancellationToken abort) => frame switch
    {
        SocketFrame.Text text => socket.SendAsync(Encode(text.Value), WebSocketMessageType.Text, true, abort),
        SocketFrame.Binary binary => socket.SendAsync(binary.Value, WebSocketMessageType.Binary, true, abort),
        SocketFrame.Close close => socket.CloseOutputAsync((WebSocketCloseStatus)close.Code, close.Reason, abort),
        _ => throw new ArgumentOutOfRangeException(nameof(frame)),
    };

    public async Task<SocketFrame> Receive(CancellationToken abort)
    {
        using var message = new MemoryStream();
        WebSocketReceiveResult part;
        do
        {
            part = await socket.ReceiveAsync(_chunk, abort);
            message.Write(_chunk, 0, part.Count);
        } while (!part.EndOfMessage);

        return part.MessageType switch
        {
            WebSocketMessageType.Text => new SocketFrame.Text(Encoding.UTF8.GetString(message.ToArray())),
            WebSocketMessageType.Binary => new SocketFrame.Binary(message.ToArray()),
            WebSocketMessageType.Close =>
                new SocketFrame.Close((int)(part.CloseStatus ?? WebSocketCloseStatus.Empty), part.CloseStatusDescription ?? ""),
        };
    }

    public void Dispose() => socket.Dispose();

    private ArraySegment<byte> Encode(string text) =>
        Encoding.UTF8.TryGetBytes(text, _outgoing, out int length) ? new ArraySegment<byte>(_outgoing, 0, length) : Encoding.UTF8.GetBytes(text);
}
