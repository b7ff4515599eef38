namespace Tidewarden.Server;

/// <summary>A feature that takes websocket connections. Each call is a transaction of its own.</summary>
internal interface ISocketFeature
{
    /// <summary>The path below the server's address, without a leading "/".</summary>
    string SocketPath { get; }

    /// <summary>One whole frame, text or binary. A peer that has no <see cref="SocketPeer.Uid"/> after some seconds is cut off.</summary>
    void Received(SocketPeer peer, byte[] frame);

    void Closed(SocketPeer peer);
}
