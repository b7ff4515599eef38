namespace Tidewarden.Client;

/// <summary>Takes its picture from a table that is sent to a whole branch.</summary>
public sealed class UIImageManager : Component
{
    /// <summary>The key of the sprite in the table. The same key with "_display" behind it tells whether the image shows.</summary>
    [Bound] public string attr = "";

    /// <summary>With true, the sprite is scaled to the image's size. With false, the image takes the size of the sprite.</summary>
    [Bound] public bool scale;

    public void updateData(IReadOnlyDictionary<string, object?> data)
    {
        var image = Node.Require<Image>();
        if (data.GetValueOrDefault(attr + "_display") is bool display) image.Enabled = display;
        if (!data.TryGetValue(attr, out object? value)) return;
        image.Sprite = value as Sprite;
        if (image.Sprite is not null && !scale) image.SetNativeSize();
    }
}
