namespace Tidewarden.Engine;

internal enum LetterKind : byte
{
    Ink,
    Space,
    NewLine,

    /// <summary>Part of a tag, or a control character.</summary>
    Hidden,

    /// <summary>The first character of a quad tag: room for something that another node draws.</summary>
    Quad,

    /// <summary>A mark, or the second half of a surrogate pair: it goes with the character before it.</summary>
    Joined,
}

/// <summary>What is known about one UTF-16 unit of a string. Measures are points before any shrinking.</summary>
internal struct Letter
{
    public LetterKind Kind;
    public bool Bold;
    public bool Colored;
    public bool BreakBefore;

    /// <summary>Not even a word that has to be cut in two is cut before it.</summary>
    public bool StaysBehind;
    public Color Color;

    /// <summary>The text size; for a quad its height.</summary>
    public float Size;
    public float Advance;

    /// <summary>What a fallback font asks of the line, in text sizes.</summary>
    public float LineHeight;
}

/// <summary>A glyph and its place relative to the letter that begins its cluster.</summary>
internal record struct ShapedGlyph(Font Font, ushort Id, int Letter, float Size, Vector2 Offset);
