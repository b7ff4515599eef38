namespace Tidewarden.Engine;

/// <summary>Something that cameras draw: solid things first, then by sorting layer, by order, and from far to near.</summary>
public abstract class Renderer : Component
{
    private static readonly List<Renderer> Running = [];

    private float _distance;

    [Bound] public int SortingLayer { get; set; }

    [Bound] public int Order { get; set; }

    /// <summary>Whether it writes depth and hides what is behind it. Solid things of one order are drawn from near to far.</summary>
    protected virtual bool IsSolid => false;

    /// <summary>Fills a list with what a camera sees, in the order of drawing. No camera stands for the overlay.</summary>
    internal static void Gather(Camera? camera, List<Renderer> into)
    {
        into.Clear();
        Vector3 forward = camera?.Node.Forward ?? default;
        foreach (Renderer renderer in Running)
        {
            if (!renderer.IsSeenBy(camera)) continue;
            renderer._distance = Vector3.Dot(renderer.Node.Position, forward);
            into.Add(renderer);
        }

        into.SortStably(static (a, b) =>
            a.IsSolid != b.IsSolid ? (a.IsSolid ? -1 : 1)
            : a.SortingLayer != b.SortingLayer ? a.SortingLayer.CompareTo(b.SortingLayer)
            : a.Order != b.Order ? a.Order.CompareTo(b.Order)
            : MathF.Abs(a._distance - b._distance) < 1e-3f ? 0
            : a.IsSolid ? a._distance.CompareTo(b._distance) : b._distance.CompareTo(a._distance));
    }

    internal virtual bool IsSeenBy(Camera? camera) => camera is not null && camera.Mask.Has(Node.Layer);

    internal virtual void DrawFor(Camera? camera) => Draw(camera!);

    /// <summary>
    /// Draws through <see cref="Painter"/>, or calls <see cref="Painter.Flush"/> and then OpenGL. Depth test and depth writing are on,
    /// blending is premultiplied; leave them so.
    /// </summary>
    protected abstract void Draw(Camera camera);

    protected override void OnEnable() => Running.Add(this);

    protected override void OnDisable() => Running.Remove(this);
}
