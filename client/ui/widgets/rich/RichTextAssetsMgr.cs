using System.Diagnostics.CodeAnalysis;

namespace Tidewarden.Client;

/// <summary>One master copy of each picture or object that stands inside rich texts, kept while any text shows it.</summary>
public sealed class RichTextAssetsMgr : ComponentSingleton<RichTextAssetsMgr>
{
    private readonly Dictionary<string, RichTextAsset> _assetDict = [];
    private Node? _lineObj;

    /// <summary>A plain rectangle, switched off.</summary>
    public static Node CreateLine(Node parent)
    {
        var line = new Node("line", parent, active: false);
        line.Add<Image>().CatchesPointer = false;
        return line;
    }

    public Node GetLineAsset() => _lineObj ??= CreateLine(Node);

    /// <summary>Finding it takes a reference.</summary>
    public bool TryGetAsset(string key, string type, [NotNullWhen(true)] out Node? go)
    {
        RichTextAsset? asset = _assetDict.GetValueOrDefault(KeyOf(key, type));
        asset?.referencedCount += 1;
        go = asset?.assetGo;
        return go is not null;
    }

    /// <summary>Takes a reference. True when it is the first, and a copy of the node has become the master.</summary>
    public bool AddAsset(string key, string type, Node go)
    {
        if (TryGetAsset(key, type, out _)) return false;
        _assetDict[KeyOf(key, type)] = new RichTextAsset(go.Copy(Node));
        return true;
    }

    public void UnLoadAsset(string key, string type)
    {
        if (!_assetDict.TryGetValue(KeyOf(key, type), out RichTextAsset? asset)) return;
        asset.referencedCount--;
        if (asset.referencedCount > 0) return;
        _assetDict.Remove(KeyOf(key, type));
        asset.assetGo.Destroy();
    }

    public int GetReferenceNum(string key, string type) => _assetDict.GetValueOrDefault(KeyOf(key, type))?.referencedCount ?? 0;

    private static string KeyOf(string key, string type) => $"{type}_{key}";

    private sealed class RichTextAsset(Node master)
    {
        public readonly Node assetGo = master;
        public int referencedCount = 1;
    }
}
