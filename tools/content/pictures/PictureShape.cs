using System.Globalization;

namespace Tidewarden.Content;

/// <summary>Pixels counted inwards from the four edges of a picture.</summary>
internal readonly record struct PixelEdges(int Left, int Top, int Right, int Bottom)
{
    public static PixelEdges operator +(PixelEdges a, PixelEdges b) => new(a.Left + b.Left, a.Top + b.Top, a.Right + b.Right, a.Bottom + b.Bottom);

    public override string ToString() => $"{Left} {Top} {Right} {Bottom}";
}

/// <summary>What a sprite needs to know of its picture, in pixels.</summary>
internal sealed record PictureShape(int Width, int Height)
{
    /// <summary>The borders that a nine-slice leaves unstretched, bleed included.</summary>
    public PixelEdges Slice { get; init; }

    /// <summary>What lies outside the rectangle of the node that shows it.</summary>
    public PixelEdges Bleed { get; init; }

    public float PixelsPerPoint { get; init; } = 2;

    public bool OwnPage { get; init; }

    public static PictureShape Parse(string text)
    {
        float[] numbers = [.. text.Split(' ').Select(number => float.Parse(number, CultureInfo.InvariantCulture))];
        return new PictureShape((int)numbers[0], (int)numbers[1])
        {
            Slice = EdgesAt(2), PixelsPerPoint = numbers[6], Bleed = EdgesAt(7), OwnPage = numbers[11] != 0,
        };

        PixelEdges EdgesAt(int i) => new((int)numbers[i], (int)numbers[i + 1], (int)numbers[i + 2], (int)numbers[i + 3]);
    }

    /// <summary>The text of the <c>.sprite</c> file.</summary>
    public string SpriteOn(string page, int x, int y) => $"{page} {x} {y} {Measures}\n";

    public override string ToString() => $"{Measures} {(OwnPage ? 1 : 0)}";

    private string Measures => string.Create(CultureInfo.InvariantCulture, $"{Width} {Height} {Slice} {PixelsPerPoint} {Bleed}");
}
