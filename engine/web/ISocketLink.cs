namespace Tidewarden.Engine;

/// <summary>An open websocket as its transport sees it. One send and one receive may be under way at a time.</summary>
public interface ISocketLink : IDisposable
{
    Task Send(SocketFrame frame, CancellationToken abort);

    Task<SocketFrame> Receive(CancellationToken abort);
}

/// <summary>One whole message of a websocket.</summary>
public abstract record SocketFrame
{
    public sealed record Text(string Value) : SocketFrame;

    public sealed record Binary(byte[] Value) : SocketFrame;

    public sealed record Close(int Code, string Reason) : SocketFrame;
}
