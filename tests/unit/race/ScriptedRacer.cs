using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using Google.Protobuf;
using pb;
using Tidewarden.Server;
using Tidewarden.Wire;

namespace Tidewarden.UnitTests;

/// <summary>Speaks to the race server as the game does, without the game. Each call returns when the server has done all that it will.</summary>
internal sealed class ScriptedRacer : IDisposable
{
    private readonly GameServer _server;
    private readonly string? _key;
    private readonly PacketStream _stream = new();
    private readonly byte[] _buffer = new byte[RealtimePacket.MaxBytes];
    private readonly List<(uint Seq, IMessage Message)> _received = [];
    private uint _seq;

    /// <summary>Asks for the race server, and connects.</summary>
    /// <param name="from">The loopback address to connect from. The game asks for the race server from 127.0.0.1.</param>
    public ScriptedRacer(GameServer server, ScriptedClient client, string from = "127.0.0.1")
    {
        _server = server;
        Uid = (uint)client.Uid;
        _key = server.Game.Options.Encrypt ? (string?)client.LoginReply["secret"] : null;
        var ports = client.Post<UnionCompetitionQueryServerRsp>("unionComp/queryServer");
        Assert.Equal(ZALT_ERR.Init, (ZALT_ERR)ports.Ret);
        Tcp = Open(SocketType.Stream, ports.TcpPort);
        Udp = Open(SocketType.Dgram, ports.UdpPort);

        Socket Open(SocketType type, uint port)
        {
            var socket = new Socket(AddressFamily.InterNetwork, type, ProtocolType.Unspecified)
                { ReceiveTimeout = 30_000, ReceiveBufferSize = 1 << 20 };
            socket.Bind(new IPEndPoint(IPAddress.Parse(from), 0));
            socket.Connect(IPAddress.Parse(ports.IP), (int)port);
            return socket;
        }
    }

    public uint Uid { get; }

    public Socket Tcp { get; }

    public Socket Udp { get; }

    public bool IsCutOff { get; private set; }

    public int LongestDatagram { get; private set; }

    public UnionCompetitionEnterRsp Enter()
    {
        Ask(new UnionCompetitionUDPPingReq(), Udp);
        return (UnionCompetitionEnterRsp)Ask(new UnionCompetitionEnterReq { ClientVersion = 1 })!;
    }

    /// <summary>The reply's code.</summary>
    public ZALT_ERR Try(IMessage request) => Ask(request) is { } reply
        ? (ZALT_ERR)(int)reply.Descriptor.FindFieldByName("ret").Accessor.GetValue(reply)
        : throw new InvalidOperationException("No answer came.");

    /// <summary>Null when no answer comes.</summary>
    public IMessage? Ask(IMessage request, Socket? over = null, uint? asUid = null)
    {
        Send(RealtimePacket.Create(request, asUid ?? Uid, Catalogues.RaceToServer.KeyOf(request.GetType()), ++_seq, _key).Encode(), over ?? Tcp);
        return _received.Find(item => item.Seq == _seq).Message;
    }

    public void Send(byte[] bytes, Socket over)
    {
        if (over == Tcp && IsCutOff) return;
        over.Send(bytes);
        long start = Stopwatch.GetTimestamp();
        long read = 0;
        while (read < bytes.Length && !(over == Tcp && IsCutOff))
        {
            Assert.True(Stopwatch.GetElapsedTime(start).TotalSeconds < 30, "The server does not read.");
            _server.CatchUp();
            read += Collect(over);
        }
    }

    /// <summary>The pushes of a kind since they were last taken.</summary>
    public T[] Take<T>()
    {
        _server.CatchUp();
        Collect(Tcp);
        Collect(Udp);
        T[] pushes = [.. _received.Where(item => item.Seq == 0).Select(item => item.Message).OfType<T>()];
        _received.RemoveAll(item => item.Message is T);
        return pushes;
    }

    public void Dispose()
    {
        Tcp.Dispose();
        Udp.Dispose();
    }

    /// <summary>Returns how much the server has read.</summary>
    private long Collect(Socket socket)
    {
        RaceTraffic traffic = _server.TakeRaceTraffic(socket == Tcp, ((IPEndPoint)socket.LocalEndPoint!).Port);
        IsCutOff |= traffic.HungUp;
        long left = traffic.HungUp ? 0 : traffic.Written;
        while (left > 0)
        {
            int count = socket.Receive(_buffer);
            left -= count;
            if (socket == Udp) LongestDatagram = Math.Max(LongestDatagram, count);
            PacketStream stream = socket == Tcp ? _stream : new PacketStream();
            stream.Append(_buffer.AsSpan(0, count));
            while (stream.TryTake(out RealtimePacket packet))
                _received.Add((packet.Header.Seq, Catalogues.RaceToClient.Parse(packet.Command, packet.Open(_key))!));
        }

        return traffic.Read;
    }
}
