namespace Tidewarden.Client;

/// <summary>Widens a panel's margins as the screen gets broader than the one that it was drawn for.</summary>
public sealed class SliderPanelAdaptiver : Component
{
    /// <summary>From this shape of screen on, the margins are those below.</summary>
    [Bound] public Vector2 targetResolution = new(768, 1024);
    [Bound] public float targetLeft = 46, targetTop = 32, targetRight = 46, targetBottom = 16;

    protected override void Awake()
    {
        float share = Maths.InverseLerp(Aspect(Config.ReferenceResolution), Aspect(targetResolution), Aspect(Screen.Size));
        Rect.SetOffsets(
            Vector2.Lerp(Rect.OffsetMin, new Vector2(targetLeft, targetBottom), share),
            Vector2.Lerp(Rect.OffsetMax, new Vector2(-targetRight, -targetTop), share));
    }

    private static float Aspect(Vector2 size) => size.X / size.Y;
}
