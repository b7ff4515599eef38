using System.Net;

namespace Tidewarden.UnitTests;

/// <summary>The far end of a scripted TCP or UDP socket. What it does reaches the listeners within the call.</summary>
/// <param name="local">Null for a stream.</param>
public sealed class ScriptedPlainSocket(IPEndPoint? local, IPEndPoint remote, bool isRefused = false) : PlainSocket
{
    private bool _isConnected;

    public IPEndPoint? Local => local;

    /// <summary>What the client has sent, oldest first.</summary>
    public List<byte[]> Sent { get; } = [];

    public override bool IsConnected => _isConnected && !IsDisposed;

    public override void Start()
    {
        _isConnected = local is null && !isRefused;
        if (_isConnected) TellConnected();
    }

    public override void Send(byte[] bytes) => Sent.Add(bytes);

    /// <summary>One read or one datagram. No bytes end a stream.</summary>
    public void Push(byte[] bytes, IPEndPoint? sender = null) => TellReceived(bytes, bytes.Length, sender ?? remote);
}
