using System.Diagnostics;
using System.Net.Sockets;
using System.Text.Json.Nodes;
using Tidewarden.Wire;

namespace Tidewarden.UnitTests;

/// <summary>Kills a server at random moments, and starts it again for whoever was asking. Not thread-safe: callers take turns.</summary>
public sealed class ServerKiller(ServerProcess server, int seed) : IDisposable
{
    private readonly Random _random = new(seed);
    private Task? _killer;

    public int Kills { get; private set; }

    /// <summary>Requests that the server had saved but not answered when it died.</summary>
    public int KilledAfterCommit { get; private set; }

    public bool IsComing => _killer != null;

    /// <summary>Has the server killed at a random moment within that time, while its players go on.</summary>
    public void KillWithin(TimeSpan time)
    {
        TimeSpan wait = time * _random.NextDouble();
        _killer = Task.Factory.StartNew(() =>
        {
            long start = Stopwatch.GetTimestamp();
            while (Stopwatch.GetElapsedTime(start) < wait) Thread.Yield();
            server.Kill();
        }, TaskCreationOptions.LongRunning);
    }

    /// <summary>A request of the game. Like the game, it repeats a lost one unchanged.</summary>
    public JsonObject Ask(ScriptedClient client, string path, Form form)
    {
        client.Complete(form);
        client.Address = server.Address;
        try
        {
            return ScriptedClient.Read(client.Send(path, form));
        }
        catch (Exception lost) when (IsDeath(lost))
        {
            double diedBy = Revive(client);
            JsonObject reply = ScriptedClient.Read(client.Send(path, form));
            if ((double)reply["_t"]! < diedBy) KilledAfterCommit++;
            return reply;
        }
    }

    /// <summary>A request to a stand-in service, which knows no repeats. Null when the server has died over it.</summary>
    public JsonNode? AskOnce(ScriptedClient client, string address)
    {
        client.Address = server.Address;
        try
        {
            return JsonNode.Parse(client.Download(client.Address + address));
        }
        catch (Exception lost) when (IsDeath(lost))
        {
            Revive(client);
            return null;
        }
    }

    public void Dispose() => _killer?.Wait();

    private bool IsDeath(Exception lost) => lost is HttpRequestException or IOException or SocketException && _killer != null;

    /// <summary>Returns when the server was dead at the latest, in Unix seconds.</summary>
    private double Revive(ScriptedClient client)
    {
        _killer!.Wait();
        _killer = null;
        Kills++;
        double diedBy = (DateTime.UtcNow - DateTime.UnixEpoch).TotalSeconds;
        server.Start();
        client.Address = server.Address;
        return diedBy;
    }
}
