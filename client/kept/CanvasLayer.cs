namespace Tidewarden.Client;

/// <summary>Sizes three layers of a canvas for a screen that is wider or narrower than the one the game is laid out for.</summary>
public sealed class CanvasLayer : Component
{
    [Bound] public Rect matchHeight = null!;
    [Bound] public Rect matchWidth = null!;

    /// <summary>Matches the height on wide screens, the width on narrow ones.</summary>
    [Bound] public Rect adaptive = null!;

    public static Vector2 GetResolution() => Utils.GetResolution();

    internal void Adaptive(Vector2 screen)
    {
        Vector2 reference = Config.ReferenceResolution;
        float widening = screen.X * reference.Y / (screen.Y * reference.X);
        Fit(matchHeight, reference with { X = reference.X * widening }, 1 / widening);
        Fit(matchWidth, (Node.GetAbove<Canvas>()?.Rect ?? Rect).Size, 1);
        Rect model = widening >= 1 ? matchHeight : matchWidth;
        Fit(adaptive, model.Size, model.Node.LocalScale.X);
    }

    protected override void Start() => Adaptive(GetResolution());

    private static void Fit(Rect layer, Vector2 size, float scale)
    {
        layer.Size = size;
        layer.Node.LocalScale = new Vector3(scale);
    }
}
