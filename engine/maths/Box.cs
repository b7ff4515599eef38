namespace Tidewarden.Engine;

/// <summary>An upright rectangle; X and Y are its lower left corner.</summary>
public readonly record struct Box(float X, float Y, float Width, float Height)
{
    public Box(Vector2 min, Vector2 size) : this(min.X, min.Y, size.X, size.Y) { }

    public float Left => X;
    public float Right => X + Width;
    public float Bottom => Y;
    public float Top => Y + Height;
    public Vector2 Min => new(X, Y);
    public Vector2 Max => new(Right, Top);
    public Vector2 Size => new(Width, Height);
    public Vector2 Center => new(X + Width / 2, Y + Height / 2);
    public bool IsEmpty => Width <= 0 || Height <= 0;

    public static Box Between(Vector2 a, Vector2 b) => new(Vector2.Min(a, b), Vector2.Abs(b - a));

    public bool Contains(Vector2 point) => point.X >= X && point.X < Right && point.Y >= Y && point.Y < Top;

    public Box Intersect(Box other)
    {
        Vector2 min = Vector2.Max(Min, other.Min);
        return new Box(min, Vector2.Max(Vector2.Min(Max, other.Max) - min, Vector2.Zero));
    }

    /// <summary>Smaller by the edges; negative edges make it larger.</summary>
    public Box Inset(Edges edges) => new(X + edges.Left, Y + edges.Bottom, Width - edges.Horizontal, Height - edges.Vertical);

    public static Box Parse(string text)
    {
        float[] n = Numbers.Parse(text, 4);
        return new Box(n[0], n[1], n[2], n[3]);
    }
}

/// <summary>A distance for each side of a rectangle.</summary>
public readonly record struct Edges(float Left, float Top, float Right, float Bottom)
{
    public Edges(float all) : this(all, all, all, all) { }

    public float Horizontal => Left + Right;
    public float Vertical => Top + Bottom;

    /// <summary>Reads "all", "sides top-and-bottom" or "left top right bottom".</summary>
    public static Edges Parse(string text) => Numbers.Parse(text) switch
    {
        [var all] => new Edges(all),
        [var x, var y] => new Edges(x, y, x, y),
        [var left, var top, var right, var bottom] => new Edges(left, top, right, bottom),
        _ => throw new FormatException($"\"{text}\" is not 1, 2 or 4 numbers"),
    };
}
