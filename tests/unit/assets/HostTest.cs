using System.IO.Compression;
using System.Text;

namespace Tidewarden.UnitTests;

/// <summary>Base of tests that publish files of their own, and may start the client again on the same data folder.</summary>
public abstract class HostTest : WorldTest
{
    protected const string Host = "http://host.test/";

    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("tidewarden-test-");

    protected HostTest() => Restart();

    /// <summary>By path. Null keeps a request waiting; any other path is not found.</summary>
    protected Dictionary<string, byte[]?> Files { get; } = [];

    protected ScriptedTransport Network { get; private set; } = null!;

    /// <summary>The paths asked for since the last start.</summary>
    protected string[] Asked => [.. Network.Requests.Select(request => request.Url[Host.Length..])];

    public override void Dispose()
    {
        base.Dispose();
        _folder.Delete(recursive: true);
    }

    protected static byte[] Utf8(string text) => Encoding.UTF8.GetBytes(text);

    protected static byte[] Zip(params (string Name, string Text)[] files)
    {
        using var bytes = new MemoryStream();
        using (var zip = new ZipArchive(bytes, ZipArchiveMode.Create, leaveOpen: true))
        {
            foreach ((string name, string text) in files)
            {
                using Stream entry = zip.CreateEntry(name).Open();
                entry.Write(Utf8(text));
            }
        }
        return bytes.ToArray();
    }

    protected static T Make<T>() where T : Component, new() => new Node(typeof(T).Name).Add<T>();

    protected static AssetBundleOperation Loaded(string archive)
    {
        AssetBundleOperation load = AssetBundleManager.Load(archive);
        StepUntil(() => load.IsDone, 60);
        return load;
    }

    protected void Restart()
    {
        World.Reset(SteppedClock, seed: 7);
        DataFolder.Use(_folder.FullName);
        Global.CdnUrl = Global.ConfigCdnUrl = Host;
        Web.Transport = Network = new ScriptedTransport(request =>
            !Files.TryGetValue(request.Url[Host.Length..], out byte[]? file) ? new WebAnswer(404)
            : file is null ? null
            : new WebAnswer(200, file));
    }

    /// <summary>Publishes archives that each hold a template "Thing".</summary>
    protected void PublishArchives(params string[] names)
    {
        foreach (string name in names)
        {
            Files[name] = Zip(($"DynamicModules/{name}/Thing.xml", "<template/>"));
            AssetBundleManager.SetUrl(name, Host + name);
        }
    }

    protected void AssertLogged(string error) => Assert.Contains(TakeErrors(), line => line.Contains(error, StringComparison.Ordinal));
}
