namespace Tidewarden.Client;

/// <summary>Enlarges an effect that is meant to cover the screen, on screens narrower or wider than those it was drawn for.</summary>
public sealed class FullScreenScaler : Component
{
    public float Scale { get; set; } = 1;

    internal static float ScaleFor(Vector2 screen)
    {
        float aspect = screen.X / screen.Y;
        float narrowest = Config.ReferenceResolution.X / Config.ReferenceResolution.Y;
        float widest = Config.WidestResolution.X / Config.WidestResolution.Y;
        return aspect < narrowest ? narrowest / aspect : Math.Max(1, aspect / widest);
    }

    protected override void Awake()
    {
        Scale = ScaleFor(Utils.GetResolution());
        Node.LocalScale *= Scale;
    }
}
