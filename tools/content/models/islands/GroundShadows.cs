namespace Tidewarden.Content;

/// <summary>Works out patches of an island's map: how much sun and sky things take from the ground and the water.</summary>
internal static class GroundShadows
{
    private const int Pixels = GroundPatch.MapPixels, SkyBlur = 7;
    private const float PixelsPerUnit = Pixels / GroundPatch.MapUnits, SunPixelsPerUnit = 24;

    /// <summary>Keeps the ground from shading itself.</summary>
    private const float Clearance = 0.22f;

    private static readonly Matrix4x4 SunView = Rasteriser.ViewFrom(Daylight.ToSun);

    /// <summary>An empty picture with the pixels of the map, whose depths are heights with their sign turned.</summary>
    public static Rasteriser FromAbove() => FromAbove(0, 0, Pixels);

    /// <summary>The whole map with the shadows of the land and of what grows on it.</summary>
    public static GroundPatch OfLand(Terrain terrain, Shape things) =>
        Cast(terrain, things, new Shape { Corners = [.. things.Corners, .. terrain.Ground.Corners] }, 0, 0, Pixels, Pixels);

    /// <summary>The far half of the map, without any shadow.</summary>
    public static GroundPatch FarHalf() => new(0, Pixels / 2, Pixels, Pixels / 2, [.. Enumerable.Repeat(byte.MaxValue, Pixels * Pixels * 2)]);

    /// <summary>Writes the distance to a shore into a patch. It changes slowly, and is asked for only every few pixels.</summary>
    public static GroundPatch WithShore(GroundPatch patch, Func<Vector2, float> toShore)
    {
        const int Step = 4;
        var depths = new float[patch.Width / Step + 1, patch.Height / Step + 1];
        for (int i = 0; i <= patch.Width / Step; i++)
            for (int j = 0; j <= patch.Height / Step; j++)
                depths[i, j] = toShore(PlaceOf(patch.Left + i * Step, patch.Top + j * Step)) / GroundPatch.OpenWater;

        for (int pixel = 0; pixel < patch.Width * patch.Height; pixel++)
        {
            (int i, int across) = Math.DivRem(pixel % patch.Width, Step);
            (int j, int along) = Math.DivRem(pixel / patch.Width, Step);
            float near = float.Lerp(depths[i, j], depths[i + 1, j], (float)across / Step);
            float far = float.Lerp(depths[i, j + 1], depths[i + 1, j + 1], (float)across / Step);
            patch.Pixels[pixel * 4] = ToByte(float.Lerp(near, far, (float)along / Step));
        }

        return patch;
    }

    /// <summary>The piece of the map that a building shades, down to the water.</summary>
    public static GroundPatch OfBuilding(Terrain terrain, Shape building)
    {
        Matrix4x4 alongSun = Matrix4x4.Identity with { M21 = -Daylight.ToSun.X / Daylight.ToSun.Y, M23 = -Daylight.ToSun.Z / Daylight.ToSun.Y };
        (Vector3 low, Vector3 high) = building.Bounds(Matrix4x4.Identity);
        (Vector3 shadowLow, Vector3 shadowHigh) = building.Bounds(alongSun);
        low = Vector3.Min(low, shadowLow) - Vector3.One;
        high = Vector3.Max(high, shadowHigh) + Vector3.One;

        static int PixelOf(float units) => Math.Clamp((int)(units * PixelsPerUnit) + Pixels / 2, 0, Pixels);
        int left = PixelOf(low.X), top = PixelOf(low.Z);
        return Cast(terrain, building, building, left, top, PixelOf(high.X) - left, PixelOf(high.Z) - top);
    }

    private static Rasteriser FromAbove(int left, int top, int size) => new(size, new Matrix4x4(
        PixelsPerUnit, 0, 0, 0, 0, 0, -1, 0, 0, PixelsPerUnit, 0, 0, Pixels / 2f - left, Pixels / 2f - top, 0, 1));

    private static Vector2 PlaceOf(int column, int row) => (new Vector2(column, row) + new Vector2(0.5f - Pixels / 2f)) / PixelsPerUnit;

    private static byte ToByte(float value) => (byte)(Math.Clamp(value, 0, 1) * 255 + 0.5f);

    /// <param name="covers">What hides the sky.</param>
    /// <param name="casters">What hides the sun.</param>
    private static GroundPatch Cast(Terrain terrain, Shape covers, Shape casters, int left, int top, int width, int height)
    {
        (Vector3 low, Vector3 high) = casters.Bounds(SunView);
        float span = Math.Max(high.X - low.X, high.Y - low.Y);
        Rasteriser fromSun = Rasteriser.Framing(SunView, (low + high) / 2, span, (int)(span * SunPixelsPerUnit)).Draw(casters);
        Rasteriser fromAbove = FromAbove(left, top, Math.Max(width, height)).Draw(covers);

        float[] shaded = new float[width * height], covered = new float[width * height];
        for (int row = 0, pixel = 0; row < height; row++)
        {
            for (int column = 0; column < width; column++, pixel++)
            {
                Vector2 place = PlaceOf(left + column, top + row);
                float ground = Math.Max(0, -terrain.Heights.DepthAt(left + column, top + row));
                Vector3 seen = fromSun.ToPixels(new Vector3(place.X, ground, place.Y));
                if (fromSun.DepthAt((int)seen.X, (int)seen.Y) < seen.Z - Clearance) shaded[pixel] = 1;
                if (ground > 0 && -fromAbove.DepthAt(column, row) > ground) covered[pixel] = 1;
            }
        }

        Blur(shaded, width, 1);
        Blur(covered, width, SkyBlur);
        var pixels = new byte[width * height * 4];
        Array.Fill(pixels, byte.MaxValue);
        for (int pixel = 0; pixel < shaded.Length; pixel++)
        {
            pixels[pixel * 4 + 1] = ToByte(1 - shaded[pixel]);
            pixels[pixel * 4 + 2] = ToByte(1 - 0.26f * covered[pixel]);
        }

        return new GroundPatch(left, top, width, height, pixels);
    }

    /// <summary>The mean of a square around each value, taken along the rows and then along the columns.</summary>
    private static void Blur(float[] values, int width, int radius)
    {
        var along = new float[values.Length];
        Smear(values, along, 1, radius);
        Smear(along, values, width, radius);
    }

    // Rows run into each other at their ends, where nothing throws a shadow.
    private static void Smear(float[] from, float[] to, int step, int radius)
    {
        float share = 1f / (radius * 2 + 1);
        var sums = new float[step];
        for (int i = -radius * step, lane = 0; i < from.Length; i++, lane = lane + 1 == step ? 0 : lane + 1)
        {
            int entering = i + radius * step, leaving = i - (radius + 1) * step;
            sums[lane] += (entering < from.Length ? from[entering] : 0) - (leaving >= 0 ? from[leaving] : 0);
            if (i >= 0) to[i] = sums[lane] * share;
        }
    }
}
