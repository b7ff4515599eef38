using System.Collections.Concurrent;
using Microsoft.AspNetCore.Http;

namespace Tidewarden.Server;

/// <summary>
/// Tells a client on the same stepped clock whether something is still on its way. Frames travel in real time, in which that clock
/// may run through minutes.
/// </summary>
internal sealed class SocketTraffic
{
    private readonly ConcurrentDictionary<string, SocketPeer> _newest = [];
    private readonly ConcurrentDictionary<SocketPeer, bool> _open = [];

    /// <summary>Only the game names its origin; a test's scripted clients beside it do not.</summary>
    public void Watch(HttpRequest request, SocketPeer peer)
    {
        if (request.Headers.Origin.Count == 0) return;
        _newest[$"ws://{request.Host}{request.Path}{request.QueryString}"] = peer;
        _open[peer] = true;
    }

    public void Forget(SocketPeer peer) => _open.TryRemove(peer, out _);

    /// <summary>
    /// Whether all that the client has sent on these sockets has been dealt with, and so has the end of every other one. Of a socket it takes
    /// the address and the number of frames that were sent.
    /// </summary>
    public bool HasHeardAll(IReadOnlyCollection<(string Url, int Sent)> sockets) => _open.Count <= sockets.Count
        && sockets.All(socket => !_newest.TryGetValue(socket.Url, out SocketPeer? peer) || peer.Handled >= socket.Sent);

    /// <summary>Whether each end of the newest socket to this address has dealt with all that the other sent; null for an unknown one.</summary>
    public bool? IsQuiet(string url, int sentByClient, int receivedByClient) =>
        _newest.TryGetValue(url, out SocketPeer? peer) ? peer.IsQuiet(sentByClient, receivedByClient) : null;
}
