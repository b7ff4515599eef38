namespace Tidewarden.Client;

/// <summary>Takes its picture from a table that is sent to a whole branch.</summary>
public sealed class UIImageManager : Component
{
    /// <summary>The key of its sprite; with "_display" after it, of whether it shows.</summary>
    [Bound] public string attr = "";

    /// <summary>The image keeps its own size.</summary>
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
