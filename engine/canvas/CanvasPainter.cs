namespace Tidewarden.Engine;

/// <summary>Walks a canvas's branch and paints its graphics.</summary>
internal static class CanvasPainter
{
    public static void Draw(Canvas canvas, PaintStyle style)
    {
        float alpha = 1;
        for (Node? above = canvas.Node.Parent; above is not null; above = above.Parent)
            if (above.Get<CanvasGroup>() is { IsRunning: true } group) Join(group, ref alpha, ref style);
        Draw(canvas.Node, canvas, alpha, style);
    }

    private static void Draw(Node node, Canvas canvas, float alpha, PaintStyle style)
    {
        Mask? mask = null;
        foreach (Component component in node.ComponentArray)
        {
            if (component is Canvas inner && inner.IsLeftOutOf(canvas)) return;
            if (!component.IsRunning) continue;
            if (component is CanvasGroup group) Join(group, ref alpha, ref style);
            mask ??= component as Mask;
        }

        if (alpha <= 0) return;
        foreach (Component component in node.ComponentArray)
            if (component is Graphic { IsRunning: true } graphic) graphic.Paint(alpha, style);

        if (mask is not null) style = Cut(style, mask);
        if (style.Scissor is { IsEmpty: true }) return;
        for (int i = 0; i < node.ChildList.Count; i++)
            if (node.ChildList[i].Active) Draw(node.ChildList[i], canvas, alpha, style);
    }

    private static void Join(CanvasGroup group, ref float alpha, ref PaintStyle style)
    {
        alpha *= Maths.Clamp01(group.Alpha);
        if (group.Grey) style = style with { Grey = true };
    }

    private static PaintStyle Cut(PaintStyle style, Mask mask)
    {
        Box area = mask.Area;
        Vector2 a = PixelOf(mask, area.Left, area.Bottom), b = PixelOf(mask, area.Left, area.Top);
        Vector2 c = PixelOf(mask, area.Right, area.Top), d = PixelOf(mask, area.Right, area.Bottom);
        bool upright = MathF.Abs(a.X - b.X) < 0.5f && MathF.Abs(a.Y - d.Y) < 0.5f;
        if (!upright || !mask.IsPlainRectangle) style = style with { Shape = mask };
        if (mask.Inverted) return style;

        var margin = new Vector2(style.Shape == mask ? 1 + mask.Softness * Screen.PixelsPerPoint : 0);
        Vector2 min = Vector2.Min(Vector2.Min(a, b), Vector2.Min(c, d)) - margin;
        Vector2 max = Vector2.Max(Vector2.Max(a, b), Vector2.Max(c, d)) + margin;
        return style with { Scissor = Box.Between(Vector2.Round(min), Vector2.Round(max)).Intersect(style.Scissor ?? Painter.Visible) };
    }

    private static Vector2 PixelOf(Mask mask, float x, float y) => Painter.ToPixel(mask.Node.ToWorld(new Vector3(x, y, 0)));
}
