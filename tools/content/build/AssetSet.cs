using System.Collections;
using SkiaSharp;

namespace Tidewarden.Content;

/// <summary>Collects assets. Many threads may add at once.</summary>
internal sealed class AssetSet : IEnumerable<Asset>
{
    private readonly List<Asset> _assets = [];

    /// <param name="uses">Global names of the assets that this one names, so that their archives are loaded with its own.</param>
    public void Add(string name, string ending, byte[] bytes, params IEnumerable<string> uses) =>
        Add(new Asset(name, ending, Blob.Of(bytes), [.. uses]));

    /// <summary>Adds a file whose text names what it uses.</summary>
    public void AddText(string name, string ending, string text) => Add(new Asset(name, ending, Blob.Of(text), GlobalNames.In(text)));

    /// <summary>Adds a sprite from an encoded picture of two pixels a point.</summary>
    /// <param name="ownPage">Keeps it out of the atlases, so that it is also a texture of the same name.</param>
    public void AddPicture(string name, byte[] encoded, bool ownPage = false)
    {
        SKImageInfo size = SKBitmap.DecodeBounds(encoded);
        if (size.IsEmpty) throw new InvalidDataException($"\"{name}\" is no PNG, WebP or JPEG picture");
        AddPicture(name, encoded, new PictureShape(size.Width, size.Height) { OwnPage = ownPage });
    }

    public void AddPicture(string name, byte[] encoded, PictureShape shape) =>
        Add(new Asset(name, ".sprite", Blob.Of(encoded), []) { Picture = shape });

    public void Add(Asset asset)
    {
        lock (_assets) _assets.Add(asset);
    }

    public void RemoveAll(Predicate<Asset> match)
    {
        lock (_assets) _assets.RemoveAll(match);
    }

    public IEnumerator<Asset> GetEnumerator()
    {
        lock (_assets) return _assets.ToList().GetEnumerator();
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
