using System.Collections.Concurrent;
using System.Text.Json.Nodes;
using pb;
using Tidewarden.Server;

namespace Tidewarden.UnitTests;

/// <summary>Base of the server's tests: a server of their own on a clock that stands still. An error in its log fails the test.</summary>
public abstract class ServerTest : IDisposable
{
    private readonly List<IDisposable> _owned = [];
    private readonly ConcurrentQueue<(ServerLogLevel Level, string Text)> _log = new();
    private GameServer? _server;
    private ScriptedClient? _client;
    private DirectoryInfo? _folder;

    protected DateTime Now { get; set; } = new(2026, 3, 2, 12, 0, 0, DateTimeKind.Utc);

    protected ServerOptions Options => ServerOptions.ForTests(1, () => Now) with { Log = (level, text) => _log.Enqueue((level, text)) };

    /// <summary>The one that the test has started last, else one with <see cref="Options"/>.</summary>
    protected GameServer Server => _server ?? Start(Options);

    /// <summary>A guest who is signed in.</summary>
    protected ScriptedClient Client => _client ??= SignedIn("device-1");

    protected string DataFolder => (_folder ??= Directory.CreateTempSubdirectory("tidewarden-test-")).FullName;

    public void Dispose()
    {
        foreach (IDisposable owned in _owned) owned.Dispose();
        _server?.Dispose();
        _folder?.Delete(recursive: true);
        GC.SuppressFinalize(this);
        Assert.Empty(TakeLog(ServerLogLevel.Error));
    }

    protected static void AssertCode(ZALT_ERR expected, JsonObject reply) => Assert.Equal(expected, (ZALT_ERR)(int)reply["ret"]!);

    /// <param name="moreFeatures">Features that only the test has.</param>
    protected GameServer Start(ServerOptions options, params Type[] moreFeatures)
    {
        FeatureCatalogue own = FeatureCatalogue.Own;
        var started = GameServer.Start(options, moreFeatures.Length == 0 ? own : new FeatureCatalogue([.. own.Types, .. moreFeatures]));
        if (_server != null) Own(_server);
        return _server = started;
    }

    protected ScriptedClient NewClient() => Own(new ScriptedClient(Server.Address, Server.Game.Options.Encrypt));

    protected ScriptedClient SignedIn(string device)
    {
        ScriptedClient client = NewClient();
        AssertCode(ZALT_ERR.Init, client.SignInAsGuest(device));
        return client;
    }

    /// <summary>Control lines about <see cref="Client"/>.</summary>
    protected void Control(params string[] lines)
    {
        foreach (string line in lines) Ask(line);
    }

    /// <summary>The answer to a control line about <see cref="Client"/>.</summary>
    protected string Ask(string line) => Server.Control.Run($"as {Client.Uid} {line}");

    protected long Amount(string key) => long.Parse(Ask($"get {key}"));

    /// <summary>Reads or changes a player, by default that of <see cref="Client"/>.</summary>
    private protected T With<T>(Func<Player, T> work, int? uid = null) => Server.Control.With(work, uid ?? Client.Uid);

    /// <summary>Returns the log's lines of one level, and empties the log of all levels.</summary>
    protected string[] TakeLog(ServerLogLevel level)
    {
        string[] lines = [.. _log.Where(line => line.Level == level).Select(line => line.Text)];
        _log.Clear();
        return lines;
    }

    private T Own<T>(T owned) where T : IDisposable
    {
        _owned.Add(owned);
        return owned;
    }
}
