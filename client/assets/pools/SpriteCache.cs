namespace Tidewarden.Client;

/// <summary>Sprites by name: <c>&lt;SpriteCache&gt;&lt;resources&gt;&lt;item name="coin" resource="icon/coin"/&gt;</c>.</summary>
public sealed class SpriteCache : Component
{
    [Bound] private List<CacheResources> _resources = [];

    private Dictionary<string, Sprite?>? _spriteDict;

    // Made at the first use, which may come before the node is switched on.
    private Dictionary<string, Sprite?> Sprites
    {
        get
        {
            if (_spriteDict is not null) return _spriteDict;
            _spriteDict = [];
            foreach (CacheResources entry in _resources) _spriteDict[entry.name] = entry.resource;
            return _spriteDict;
        }
    }

    public Sprite? Get(string key) => Sprites.GetValueOrDefault(key);

    public void Set(string key, Sprite? value) => Sprites[key] = value;

    public void Delete(string key) => Sprites.Remove(key);

    private sealed class CacheResources
    {
        [Bound] public string name = "";
        [Bound] public Sprite? resource = null;
    }
}

/// <summary>Sprites by number.</summary>
public sealed class SpriteAssets : Component
{
    [Bound] public Sprite[] sprites = [];
}
