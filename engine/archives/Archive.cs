using System.IO.Compression;
using System.IO.Hashing;

namespace Tidewarden.Engine;

/// <summary>
/// A zip file of assets, each stored under its global name and read when it is first asked for. While it is open, what it holds can
/// be named by the assets of all other archives.
/// </summary>
public sealed class Archive : IAssetSource
{
    public const string Ending = ".zip";

    /// <summary>The names of atlas pages begin so.</summary>
    public const string PageFolder = "pages/";

    private readonly Dictionary<string, byte[]> _files;
    private readonly ILookup<string, string> _namesByLastPart;
    private readonly Dictionary<(Type Kind, string Name), object?> _assets = [];

    internal Archive(Dictionary<string, byte[]> files)
    {
        _files = files;
        _namesByLastPart = Names.ToLookup(name => name[(name.LastIndexOf('/') + 1)..], StringComparer.OrdinalIgnoreCase);
    }

    /// <summary>What its loader calls it; the file does not say.</summary>
    public string Name { get; set; } = "";

    public bool IsOpen { get; internal set; }

    /// <summary>The global names of its assets.</summary>
    public IEnumerable<string> Names => _files.Keys.Select(file => Path.ChangeExtension(file, null)).Distinct();

    /// <summary>Null when the file is missing or damaged. The frame waits for it: prefer <see cref="OpenAsync"/>.</summary>
    public static Archive? Open(string path) => Opened(Unpack(() => File.OpenRead(path), out _));

    /// <summary>Null when the bytes are no whole archive.</summary>
    public static Archive? Read(byte[] bytes) => Opened(Unpack(bytes));

    public static ArchiveLoad OpenAsync(string path) => new(() => File.OpenRead(path));

    public static ArchiveLoad ReadAsync(byte[] bytes) => new(() => new MemoryStream(bytes));

    /// <param name="name">A global name or its last part.</param>
    public bool Contains(string name) => GlobalNamesOf(name).Any();

    /// <summary>Null when it has no asset of that name and kind, or a damaged one. Asking twice gives the same object.</summary>
    /// <param name="name">A global name or its last part, in which capitals make no difference.</param>
    public T? Load<T>(string name) where T : class => Load(typeof(T), name) as T;

    /// <inheritdoc cref="Load{T}"/>
    public object? Load(Type kind, string name) =>
        GlobalNamesOf(name).Select(global => FindOwn(kind, global)).FirstOrDefault(asset => asset is not null);

    /// <summary>Closes it. Without <paramref name="assetsToo"/> the assets taken from it go on working for whoever holds them.</summary>
    public void Unload(bool assetsToo)
    {
        Archives.Remove(this);
        if (!assetsToo) return;
        foreach (IDisposable asset in _assets.Values.OfType<IDisposable>()) asset.Dispose();
        _assets.Clear();
        _files.Clear();
    }

    object? IAssetSource.Find(Type kind, string name) => FindOwn(kind, name) ?? Archives.Source.Find(kind, name);

    internal object? FindOwn(Type kind, string name)
    {
        if (_assets.TryGetValue((kind, name), out object? known)) return known;
        foreach (string ending in Archives.EndingsOf(kind))
        {
            if (!_files.TryGetValue(name + ending, out byte[]? bytes)) continue;
            _assets[(kind, name)] = null; // one that names itself finds nothing, and a damaged one is logged only once
            try
            {
                return _assets[(kind, name)] = AssetKinds.Read(kind, new AssetFile(name, Archives.ReplacementOf(name + ending) ?? bytes, this));
            }
            catch (Exception error) when (error is not OutOfMemoryException)
            {
                Log.Error($"{name}{ending} cannot be read: {error.Message}");
                return null;
            }
        }

        return null;
    }

    /// <summary>Null when the bytes are no whole archive. Any thread may call it; the result is not open until <see cref="Opened"/>.</summary>
    public static Archive? Unpack(byte[] bytes) => Unpack(() => new MemoryStream(bytes), out _);

    /// <summary>Touches nothing of the world, so any thread may call it.</summary>
    internal static Archive? Unpack(Func<Stream> open, out string? failure)
    {
        try
        {
            using Stream stream = open();
            using var zip = new ZipArchive(stream);
            failure = null;
            return new Archive(zip.Entries.ToDictionary(entry => entry.FullName, BytesOf));
        }
        catch (Exception error)
            when (error is IOException or InvalidDataException or UnauthorizedAccessException or ArgumentException or OverflowException)
        {
            failure = error.Message;
            return null;
        }
    }

    public static Archive? Opened(Archive? archive)
    {
        if (archive is null) return null;
        Archives.Add(archive);

        // Reading a page sets another thread to decode it, so that it is ready by the time its first sprite is drawn.
        if (GameWindow.IsOpen)
            foreach (string page in archive.Names.Where(name => name.StartsWith(PageFolder, StringComparison.Ordinal)))
                (archive.FindOwn(typeof(Texture), page) as Texture)?.UploadAhead();
        return archive;
    }

    private IEnumerable<string> GlobalNamesOf(string name) =>
        _files.Count == 0 ? [] : name.Contains('/') ? Names.Where(global => global == name) : _namesByLastPart[name];

    private static byte[] BytesOf(ZipArchiveEntry entry)
    {
        var bytes = new byte[checked((int)entry.Length)];
        using Stream stream = entry.Open();
        stream.ReadExactly(bytes);
        return Crc32.HashToUInt32(bytes) == entry.Crc32 ? bytes : throw new InvalidDataException($"{entry.FullName} is damaged");
    }
}
