using System.Globalization;

namespace Tidewarden.Client;

/// <summary>The values of a tag's "quadType".</summary>
public static class QuadTypes
{
    public const string Image = "image";
    public const string Prefab = "prefab";
}

/// <summary>
/// <c>&lt;quadType=image id=c assetId=coin assetType=objCache scale=0.5/&gt;</c>: a picture or an object in a line of text.
/// Its start and end enclose the placeholder that keeps the room for it.
/// </summary>
public sealed class QuadTag(string subType, Range source) : RichTextTag
{
    public readonly string subType = subType;
    public string? id, assetId;
    public string assetType = QuadAssetTypes.ObjectCache;
    public float scale = 1;

    /// <summary>The room in the line, scaled.</summary>
    public float width = 1, height = 1;
    public float fontSize = 1, widthScale = 0.5f, heightScale = 0.5f;

    /// <summary>The middle of the placeholder, from the middle of the text's rectangle.</summary>
    public Vector2 position;
    public Node? holderGameObject;

    private Vector2 _askedSize = Vector2.One;

    public override RichTextTagType tagType => RichTextTagType.Quad;

    public bool canShow => holderGameObject.Alive() is not null;

    /// <summary>Where the tag stands in the text as it was set.</summary>
    internal Range Source => source;

    /// <summary>Called once, when the object is first shown.</summary>
    internal Action<Node>? OnShown { get; set; }

    public override void SetValue(string key, string value)
    {
        if (key == "id") id = value;
        else if (key == "assetId") assetId = value;
        else if (key == "assetType") assetType = value;
        else if (key == "scale") scale = NumberOr(scale, value);
        else if (key == "w") _askedSize.X = NumberOr(_askedSize.X, value);
        else if (key == "h") _askedSize.Y = NumberOr(_askedSize.Y, value);
    }

    /// <summary>Works out the room: that of the picture once it is there, else what the tag asks for.</summary>
    public void FiguralQuadParam()
    {
        Vector2 size = subType == QuadTypes.Image && holderGameObject?.Get<Image>() is { } picture ? picture.NativeSize : _askedSize;
        (width, height) = (size.X * scale, size.Y * scale);
        fontSize = height;
        widthScale = height > 0 ? MathF.Round(width / height, 2) : 1;
        heightScale = 1;
    }

    public string GetTagText() => string.Create(CultureInfo.InvariantCulture, $"<quad size={fontSize} width={widthScale} height={heightScale}/>");

    /// <summary>The placeholder stands on the baseline; a seventh lower, the object looks level with the letters.</summary>
    public Vector2 GetGameObjectPosition()
    {
        if (holderGameObject is null) return default;
        return position * (holderGameObject.EnsureRect().Pivot + new Vector2(0.5f)) - new Vector2(0, fontSize / 7);
    }
}

/// <summary>Base of the scripts on objects inside rich texts: it gets what <see cref="RichText.InitRichTextPrefab"/> is given.</summary>
public class RichTextPrefabSetterBase : Component
{
    public virtual void Init(object? obj) { }
}
