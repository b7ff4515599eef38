namespace Tidewarden.Client;

/// <summary>Something that a guide can point at, and how the hole in the mask lies around it.</summary>
public sealed class GuideTarget(Node node, Vector2 holeScale, Vector2 holeOffset = default, bool sliced = true)
{
    public GuideTarget(Node node, TargetConfigItem row)
        : this(node, new Vector2(row.ScaleX, row.ScaleY), new Vector2(row.OffsetX, row.OffsetY), row.MaskImageType) => configItem = row;

    public Node transform => node;

    /// <summary>Null for a thing in the scene.</summary>
    public Rect? rectTransform => node.Rect;

    /// <summary>The hole is so many times the target's rectangle or, in the scene, its scale.</summary>
    public Vector2 scale => holeScale;

    public Canvas? canvas { get; set; }

    public Vector2 screenOffset => holeOffset;

    public TargetConfigItem? configItem { get; }

    /// <summary>The hole is a rounded box, else an ellipse.</summary>
    public bool maskImageType => sliced;

    /// <summary>Where a place of the world is on the screen, as the camera sees it that shows <paramref name="seen"/> now.</summary>
    internal static Vector2 ToScreen(Node seen, Vector3 world)
    {
        Camera? scene = Global.Camera.Alive()?.CameraComponent;
        Camera? camera = seen.Rect is not null && seen.GetAbove<Canvas>()?.Root is { Mode: not CanvasMode.World } flat ? flat.ViewCamera
            : UIUtils.IsUILayer(seen) ? Global.UiCamera
            : seen.Layer == Layers.Of("AboveUI") ? Global.AboveUICamera : scene;
        return ScreenSpace.ToScreen(world, camera);
    }
}
