namespace Tidewarden.Content;

/// <summary>Irregularity that is the same on every machine and in every build.</summary>
internal static class Noise
{
    /// <summary>A number from 0 to 1 that belongs to three whole numbers.</summary>
    public static float At(int x, int y, int seed)
    {
        uint mixed = (uint)x * 0x9E3779B1 ^ (uint)y * 0x85EBCA77 ^ (uint)seed * 0xC2B2AE3D ^ 0x27D4EB2F;
        mixed = (mixed ^ mixed >> 15) * 0x2C1B3C6D;
        mixed = (mixed ^ mixed >> 12) * 0x297A2D39;
        return ((mixed ^ mixed >> 15) >> 8) / (float)(1 << 24);
    }

    public static float At(Vector3 point, int seed) =>
        At((int)MathF.Round(point.X * 50) + (int)MathF.Round(point.Z * 50) * 7919, (int)MathF.Round(point.Y * 50), seed);

    /// <summary>Soft hills from 0 to 1, one to a unit. They repeat after so many columns and rows.</summary>
    public static float Soft(Vector2 point, int seed, int columns = 1024, int rows = 1024)
    {
        int x = (int)MathF.Floor(point.X), y = (int)MathF.Floor(point.Y);
        float across = Step(0, 1, point.X - x), along = Step(0, 1, point.Y - y);
        float Corner(int i, int j) => At((i % columns + columns) % columns, (j % rows + rows) % rows, seed);
        return float.Lerp(
            float.Lerp(Corner(x, y), Corner(x + 1, y), across), float.Lerp(Corner(x, y + 1), Corner(x + 1, y + 1), across), along);
    }

    /// <summary>Rises softly from 0 at <paramref name="from"/> to 1 at <paramref name="to"/>.</summary>
    public static float Step(float from, float to, float value)
    {
        float t = Math.Clamp((value - from) / (to - from), 0, 1);
        return t * t * (3 - 2 * t);
    }
}
