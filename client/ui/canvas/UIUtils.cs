namespace Tidewarden.Client;

/// <summary>Small helpers of windows and guides.</summary>
public static class UIUtils
{
    public static void SetAlpha(Graphic graphic, float alpha) => graphic.Alpha = alpha;

    public static Image CreatImage(string name, Sprite? sprite)
    {
        Image image = new Node(name).Add<Image>();
        image.Sprite = sprite;
        image.SetNativeSize();
        return image;
    }

    /// <summary>Where the rectangle is on the screen, as the interface's camera sees it.</summary>
    public static Box UISpaceToScreen(Rect rect) => Span(rect, world => ScreenSpace.ToScreen(world, Global.UiCamera));

    /// <summary>Where the rectangle is on the screen, as the scene's camera sees it.</summary>
    public static Box WorldSpaceToScreen(Rect rect) => Span(rect, world => ScreenSpace.ToScreen(world, SceneCamera));

    /// <summary>What a rectangle of the scene covers, in the space of a node on the game canvas.</summary>
    public static Box WorldSpaceToUISpace(Rect rect, Node space)
    {
        return Span(rect, world =>
        {
            Rect content = Global.Canvas!.Content.Rect;
            Vector3 viewport = SceneCamera!.WorldToViewport(world);
            Vector2 fromCentre = (viewport.XY() - new Vector2(0.5f)) * content.Size;
            return space.ToLocal(content.Node.ToWorld(new Vector3(fromCentre, viewport.Z))).XY();
        });
    }

    public static bool IsUILayer(Node? node) => node is not null && LayerMask.Of("UI", "UIEffect").Has(node.Layer);

    /// <summary>The sum of the characters' advances: no kerning, no tags.</summary>
    public static float GetCharWidth(Font? font, int fontSize, string? text) =>
        font is null ? 0 : (text ?? "").Sum(unit => font.Advance(unit, fontSize));

    private static Camera? SceneCamera => Global.Camera?.Node.GetBelow<Camera>();

    private static Box Span(Rect rect, Func<Vector3, Vector2> project)
    {
        Vector2 a = project(rect.Node.ToWorld(rect.Area.Min.WithZ()));
        Vector2 b = project(rect.Node.ToWorld((rect.Area.Min + rect.Size).WithZ()));
        return new Box(Vector2.Min(a, b), Vector2.Abs(b - a));
    }
}
