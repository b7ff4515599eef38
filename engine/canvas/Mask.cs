namespace Tidewarden.Engine;

/// <summary>
/// Shows the node's children only inside its rectangle, and lets the pointer reach them only there. Rectangles nest freely; of
/// several round masks only the innermost is round.
/// </summary>
public sealed class Mask : Component
{
    [Bound] public Edges Padding { get; set; }

    /// <summary>The radius of the rounded corners, in points.</summary>
    [Bound] public float Radius { get; set; }

    /// <summary>The ellipse inside the rectangle instead of the rectangle.</summary>
    [Bound] public bool Ellipse { get; set; }

    /// <summary>A hole: the children show only outside.</summary>
    [Bound] public bool Inverted { get; set; }

    /// <summary>The width in points over which the edge fades.</summary>
    [Bound] public float Softness { get; set; }

    internal Box Area => Rect.Area.Inset(Padding);

    internal Vector2 Radii =>
        Vector2.Max(Ellipse ? Area.Size / 2 : new Vector2(MathF.Min(Radius, MathF.Min(Area.Width, Area.Height) / 2)), new Vector2(0.01f));

    internal bool IsPlainRectangle => !Ellipse && !Inverted && Radius <= 0 && Softness <= 0;

    /// <summary>Whether children show at a place in the node's own space.</summary>
    public bool Shows(Vector2 local)
    {
        Vector2 corner = (Vector2.Abs(local - Area.Center) - Area.Size / 2 + Radii) / Radii;
        return Vector2.Max(corner, Vector2.Zero).LengthSquared() <= 1 != Inverted;
    }
}
