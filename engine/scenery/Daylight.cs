namespace Tidewarden.Engine;

/// <summary>
/// The light of the 3D world: a warm sun from the left front, and a sky that makes shadows lilac, never grey. Baked meshes
/// get it from <see cref="Shade"/>, moving ones from the same formula in their shader.
/// </summary>
public static class Daylight
{
    public static readonly Vector3 ToSun = Vector3.Normalize(new Vector3(-0.55f, 0.95f, -0.60f));
    public static readonly Vector3 SunColor = new Vector3(1.02f, 0.90f, 0.70f) * 0.62f;
    public static readonly Vector3 SkyAbove = new Vector3(0.84f, 0.93f, 1.06f) * 0.80f;
    public static readonly Vector3 SkyBelow = new Vector3(0.60f, 0.56f, 0.74f) * 0.80f;
    public static readonly Vector3 HighlightColor = new Vector3(1, 0.96f, 0.85f) * 0.75f;
    public static readonly Vector3 EdgeColor = new(0.75f, 0.9f, 1);

    /// <param name="sun">How much of the sun reaches the point, 0..1.</param>
    /// <param name="sky">How much of the sky's light does.</param>
    public static Vector3 Shade(Vector3 color, Vector3 normal, Vector3 toEye, float gloss, float sun, float sky)
    {
        Vector3 fromSky = Vector3.Lerp(SkyBelow, SkyAbove, normal.Y * 0.5f + 0.5f) * sky;
        Vector3 shaded = color * (fromSky + SunColor * (Math.Max(Vector3.Dot(normal, ToSun), 0) * sun));
        float away = 1 - Math.Max(Vector3.Dot(normal, toEye), 0);
        shaded += EdgeColor * (away * away * away * (0.06f + 0.22f * gloss) * sky);
        if (gloss <= 0) return shaded;

        float mirrored = Math.Max(Vector3.Dot(normal, Vector3.Normalize(ToSun + toEye)), 0);
        return shaded + HighlightColor * (MathF.Pow(mirrored, float.Lerp(14, 60, gloss)) * gloss * sun);
    }
}
