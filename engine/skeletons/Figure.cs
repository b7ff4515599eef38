namespace Tidewarden.Engine;

/// <summary>The bones, slots and skins that the content tool has worked out from a model's pieces, in the words of a skeleton.</summary>
[Asset(".figure")]
public sealed class Figure(string text)
{
    internal string Text => text;

    public static Figure Read(AssetFile file) => new(file.Text);
}
