using Google.Protobuf;

namespace Tidewarden.UnitTests;

/// <summary>Base of tests that need the game's built content, in English, but no server and no login.</summary>
public abstract class ContentTest : WorldTest
{
    protected ContentTest() => Finish(LocalContent.Load());

    /// <summary>Loads an asset from any archive, packed or published.</summary>
    protected static T Load<T>(string path) where T : class
    {
        GameAssetRequest request = GameAssets.LoadAsync<T>(path);
        StepUntil(() => request.IsFinished);
        return request.As<T>() ?? throw new InvalidOperationException($"There is no {typeof(T).Name} {path}. {request.Error}");
    }

    /// <summary>Makes a window or widget from its template, on a canvas of its own, and lets it have its first frame.</summary>
    protected static Node Show(string path)
    {
        Template template = Load<Template>(path);
        Node shown = template.Instantiate(new Node("Canvas").Add<Canvas>().Node);
        World.Step();
        return shown;
    }

    /// <summary>Puts a table of the test's own in the place of the published one.</summary>
    protected static void UseTable(string configKey, IMessage table) => ConfigCenterMgr.Instance.Put(configKey, table);
}
