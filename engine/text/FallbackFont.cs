namespace Tidewarden.Engine;

/// <summary>
/// A font that stands in for another. It is looked for only when a character needs it, since fonts for whole scripts are big,
/// and again later if it is not there yet.
/// </summary>
/// <param name="scale">Factor on the text size that makes its letters look as large as those around them.</param>
/// <param name="lineHeight">The least line height that its script needs, in text sizes.</param>
public sealed class FallbackFont(Func<Font?> find, float scale = 1, float lineHeight = 0)
{
    private Font? _font;

    public FallbackFont(Font font, float scale = 1, float lineHeight = 0) : this(() => font, scale, lineHeight) { }

    /// <summary>The asset's; empty for a font that was made otherwise.</summary>
    public string Name { get; init; } = "";

    public Font? Font => _font ??= find();

    public float Scale => scale;

    public float LineHeight => lineHeight;
}
