namespace Tidewarden.Engine;

/// <summary>One of the nine places of a box.</summary>
public enum Alignment
{
    TopLeft,
    Top,
    TopRight,
    Left,
    Center,
    Right,
    BottomLeft,
    Bottom,
    BottomRight,
}

public static class AlignmentShares
{
    /// <summary>The share of spare room that lies before the content: x from the left, y from the top.</summary>
    public static Vector2 Share(this Alignment alignment) => new((int)alignment % 3 / 2f, (int)alignment / 3 / 2f);
}
