namespace Tidewarden.Client;

/// <summary>Colours the letters of the text beside it from one colour to another, and bends the line into an arc.</summary>
public sealed class TextColorGradient : Component, IMeshEffect
{
    public enum ColorDirection { horizontal, vertical, none }

    [Bound] public ColorDirection direction { get; set => Change(ref field, value); } = ColorDirection.none;
    [Bound] public Color color0 { get; set => Change(ref field, value); } = Color.White;
    [Bound] public Color color1 { get; set => Change(ref field, value); } = Color.Black;

    /// <summary>1 is a half circle with its ends down; negative bends them up.</summary>
    [Bound] public float bend { get; set => Change(ref field, value); }

    /// <summary>The arc is as long as the rectangle is wide, and not as the text.</summary>
    [Bound] public bool readSizeFromTransform { get; set => Change(ref field, value); }

    public void Modify(QuadMesh mesh)
    {
        if (Node.Get<Text>() is not { } text) return;
        Span<QuadCorner> corners = mesh.Corners;
        Colour(corners[Math.Min(corners.Length, text.FirstLetterQuad * 4)..]);
        float width = readSizeFromTransform ? Rect.Width : text.PreferredWidth;
        if (bend == 0 || width <= 0) return;
        for (int i = 0; i < corners.Length; i += 4) Bend(corners.Slice(i, 4), width);
    }

    protected override void OnEnable() => Node.Get<Text>()?.MarkChanged();

    protected override void OnDisable() => Node.Get<Text>()?.MarkChanged();

    private void Change<T>(ref T field, T value)
    {
        field = value;
        Node?.Get<Text>()?.MarkChanged();
    }

    private void Colour(Span<QuadCorner> letters)
    {
        if (direction == ColorDirection.none) return;
        for (int i = 0; i < letters.Length; i++)
        {
            float share = direction == ColorDirection.horizontal ? (float)i / letters.Length : i % 4 / 2;
            letters[i].Color = Color.Lerp(color0, color1, share);
        }
    }

    // Each quad is turned as a whole about the arc's centre, so that a letter and its larger outline stay on each other.
    private void Bend(Span<QuadCorner> quad, float width)
    {
        float radius = width / MathF.PI / bend, middle = (quad[0].Position.X + quad[1].Position.X) / 2;
        (float sin, float cos) = MathF.SinCos(MathF.PI * Math.Clamp(bend, -1, 1) * middle / width);
        foreach (ref QuadCorner corner in quad)
        {
            float along = corner.Position.X - middle;
            float outwards = radius + corner.Position.Y;
            corner.Position = new Vector3(sin * outwards + cos * along, cos * outwards - sin * along - radius, 0);
        }
    }
}
