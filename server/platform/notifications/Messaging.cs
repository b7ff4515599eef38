using System.Text;

namespace Tidewarden.Server;

/// <summary>
/// Stands in for the push-messaging service. A device opens a socket and names its token; what is sent to a token that is not
/// connected is lost.
/// </summary>
internal sealed class Messaging : Feature, ISocketFeature
{
    private readonly Dictionary<string, SocketPeer> _listening = [];

    public string SocketPath => ServerDefaults.MessagingPath;

    public bool IsListening(string token) => _listening.ContainsKey(token);

    public void Send(string token, object message) => _listening.GetValueOrDefault(token)?.SendText(Json.Bytes(message));

    public void Received(SocketPeer peer, byte[] frame)
    {
        if (peer.Uid != 0) return;
        Closed(peer); // it has one name at a time
        string token = Encoding.UTF8.GetString(frame);
        _listening.GetValueOrDefault(token)?.Close();
        _listening[token] = peer;

        // A token that no player has reported in the first seconds is cut off.
        Admit(token);
    }

    /// <summary>Lets the device stay, if its token has an owner by now.</summary>
    public void Admit(string token)
    {
        if (Get<Devices>().OwnerOf(token) is > 0 and int uid) _listening.GetValueOrDefault(token)?.SignIn(uid);
    }

    public void Closed(SocketPeer peer)
    {
        foreach ((string token, _) in _listening.Where(entry => entry.Value == peer).ToArray())
            _listening.Remove(token);
    }
}
