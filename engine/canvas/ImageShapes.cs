namespace Tidewarden.Engine;

/// <summary>The quads of images that are more than one quad.</summary>
internal static class ImageShapes
{
    /// <summary>The part of a quad that lies inside <paramref name="shown"/>.</summary>
    public static void AddCut(QuadMesh mesh, Box box, Box uv, Box? shown)
    {
        Box cut = shown?.Intersect(box) ?? box;
        if (cut.IsEmpty) return;
        mesh.Add(cut, new Box(uv.Min + (cut.Min - box.Min) / box.Size * uv.Size, cut.Size / box.Size * uv.Size), Color.White);
    }

    public static void AddSlices(QuadMesh mesh, Image image, Box area, Box? shown)
    {
        Sprite sprite = image.Sprite!;
        Edges border = sprite.Border, bleed = sprite.Bleed;
        Span<float> xs = stackalloc float[4], ys = stackalloc float[4];
        Lines(xs, area.Left, area.Right, border.Left, border.Right, bleed.Left, bleed.Right, image.BorderScale);
        Lines(ys, area.Bottom, area.Top, border.Bottom, border.Top, bleed.Bottom, bleed.Top, image.BorderScale);
        ReadOnlySpan<float> us = [0, border.Left, sprite.FullSize.X - border.Right, sprite.FullSize.X];
        ReadOnlySpan<float> vs = [0, border.Bottom, sprite.FullSize.Y - border.Top, sprite.FullSize.Y];

        for (int row = 0; row < 3; row++)
        for (int column = 0; column < 3; column++)
        {
            var cell = new Box(xs[column], ys[row], xs[column + 1] - xs[column], ys[row + 1] - ys[row]);
            var source = new Box(us[column], vs[row], us[column + 1] - us[column], vs[row + 1] - vs[row]);
            var uv = new Box(sprite.Uv.Min + source.Min / sprite.FullSize * sprite.Uv.Size, source.Size / sprite.FullSize * sprite.Uv.Size);
            Vector2 tile = Vector2.Max(source.Size * image.BorderScale, Vector2.One);
            if (column != 1 || image.Mode == ImageMode.Sliced) tile.X = cell.Width;
            if (row != 1 || image.Mode != ImageMode.Tiled) tile.Y = cell.Height;
            Box part = shown?.Intersect(cell) ?? cell;
            for (float y = cell.Bottom; y < cell.Top - 1e-3f; y += tile.Y)
            for (float x = cell.Left; x < cell.Right - 1e-3f; x += tile.X)
                AddCut(mesh, new Box(new Vector2(x, y), tile), uv, part);
        }
    }

    /// <summary>The sector of a quad about <paramref name="center"/>; angles are in degrees, clockwise from the top.</summary>
    public static void AddFan(QuadMesh mesh, Box box, Box uv, Vector2 center, float start, float sweep)
    {
        if (sweep < 0)
        {
            start += sweep;
            sweep = -sweep;
        }

        Span<float> stops = stackalloc float[6];
        int count = 0;
        stops[count++] = 0;
        stops[count++] = sweep;
        foreach (Vector2 corner in (ReadOnlySpan<Vector2>)[box.Min, box.Max, new(box.Left, box.Top), new(box.Right, box.Bottom)])
        {
            float turn = Maths.Repeat(float.RadiansToDegrees(MathF.Atan2(corner.X - center.X, corner.Y - center.Y)) - start, 360);
            if (turn < sweep) stops[count++] = turn;
        }

        stops[..count].Sort();
        for (int i = 1; i < count; i++)
        {
            QuadCorner last = At(Edge(start + stops[i]));
            mesh.Add(At(center), At(Edge(start + stops[i - 1])), last, last);
        }

        QuadCorner At(Vector2 place) => new(place.WithZ(), uv.Min + (place - box.Min) / box.Size * uv.Size, Color.White);

        Vector2 Edge(float degrees)
        {
            (float x, float y) = MathF.SinCos(float.DegreesToRadians(degrees));
            var room = new Vector2(x > 0 ? box.Right - center.X : center.X - box.Left, y > 0 ? box.Top - center.Y : center.Y - box.Bottom);
            return center + new Vector2(x, y) * MathF.Min(room.X / MathF.Abs(x), room.Y / MathF.Abs(y));
        }
    }

    /// <summary>The four lines of the slices along one axis. Borders that do not fit shrink until they do.</summary>
    private static void Lines(
        Span<float> lines, float from, float to, float firstBorder, float lastBorder, float firstBleed, float lastBleed, float scale)
    {
        float inside = firstBorder - firstBleed + lastBorder - lastBleed;
        if (inside * scale > to - from) scale = (to - from) / inside;
        lines[0] = from - firstBleed * scale;
        lines[1] = lines[0] + firstBorder * scale;
        lines[3] = to + lastBleed * scale;
        lines[2] = lines[3] - lastBorder * scale;
    }
}
