namespace Tidewarden.Client;

/// <summary>An area of a window that may be turned or slanted: the parallelogram of a corner and its two neighbours.</summary>
public sealed class PointerInChecker : Component
{
    [Bound] private Node _o = null!, _a = null!, _b = null!;

    /// <summary>The edges are outside, and so is everything when the corners are in one line.</summary>
    public bool IsPointerIn
    {
        get
        {
            if (!Node.ActiveInTree) return false;
            Vector2 o = _o.ScreenPosition;
            Vector2 oa = _a.ScreenPosition - o;
            Vector2 ob = _b.ScreenPosition - o;
            Vector2 om = Input.PointerPosition - o;
            return Cross(om, ob) / Cross(oa, ob) is > 0 and < 1 && Cross(om, oa) / Cross(ob, oa) is > 0 and < 1;
        }
    }

    private static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;
}
