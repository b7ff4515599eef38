using SkiaSharp;

namespace Tidewarden.Engine;

/// <summary>
/// A disc of coloured sectors in the xy plane. Sector 0 points up and the others follow it counter-clockwise, so turning the disc
/// clockwise brings them to the top in order. "_Percent" of its material blurs it.
/// </summary>
public sealed class SectorFace : MeshRenderer
{
    private const int Size = 640;
    private const float Half = Size / 2f;

    private static readonly SKColor Shade = new(40, 20, 70, 0);

    private bool _painted;

    public SectorFace() => SharedMaterial = new Material(Surface.Turning);

    [Bound] public float Radius { get; set; } = 1;

    /// <summary>The colour of each sector at the rim.</summary>
    [Bound] public Color[] Outer { get; private set; } = [];

    /// <summary>The colour of each sector at the hub.</summary>
    [Bound] public Color[] Inner { get; private set; } = [];

    [Bound] public Color Line { get; set; } = Color.Hex(0xFFD45A);

    [Bound] public Color LineEdge { get; set; } = Color.Hex(0xB86A1E);

    /// <summary>Gives it other sectors, as many as there are colours. Painting them takes some milliseconds.</summary>
    public void SetSectors(Color[] outer, Color[] inner)
    {
        if (outer.Length != inner.Length) throw new ArgumentException("Every sector needs two colours");
        _painted &= outer.SequenceEqual(Outer) && inner.SequenceEqual(Inner);
        Outer = outer;
        Inner = inner;
    }

    internal Texture Paint()
    {
        using var bitmap = new SKBitmap(Size, Size, SKColorType.Rgba8888, SKAlphaType.Premul);
        using var canvas = new SKCanvas(bitmap);
        int count = Math.Min(Outer.Length, Inner.Length);
        float angle = 360f / count;
        canvas.Clear(SKColors.White);
        canvas.Translate(Half, Half);
        for (int i = 0; i < count; i++)
            Fill(canvas, -90 - (i + 0.5f) * angle, angle, (0.32f, ToSkia(Inner[i])), (1, ToSkia(Outer[i])));

        canvas.RotateDegrees(angle / 2);
        using var line = new SKPaint { IsAntialias = true };
        for (int i = 0; i < count; i++)
        {
            foreach ((Color color, float width) in new[] { (LineEdge, 0.026f), (Line, 0.014f) })
            {
                line.Color = ToSkia(color);
                line.StrokeWidth = width * Half;
                canvas.DrawLine(0, 0, 0, -Size, line);
            }

            canvas.RotateDegrees(angle);
        }

        // The shadows of the hub and of the rim, which look the same however it is turned.
        Fill(canvas, 0, 360, (0.26f, Shade.WithAlpha(120)), (0.37f, Shade), (0.89f, Shade), (1, Shade.WithAlpha(90)));
        return Texture.FromPixels(Size, Size, bitmap.Bytes);
    }

    protected override void Draw(Camera camera)
    {
        Mesh ??= Mesh.Disc(Radius, 60);
        if (!_painted)
        {
            Picture = Paint();
            _painted = true;
        }

        base.Draw(camera);
    }

    private static SKColor ToSkia(Color color) => (SKColor)new SKColorF(color.R, color.G, color.B, color.A);

    private static void Fill(SKCanvas canvas, float from, float sweep, params (float Reach, SKColor Color)[] stops)
    {
        using SKShader shader = SKShader.CreateRadialGradient(
            default, Half, [.. stops.Select(stop => stop.Color)], [.. stops.Select(stop => stop.Reach)], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = shader };
        canvas.DrawArc(new SKRect(-Size, -Size, Size, Size), from, sweep, useCenter: true, paint);
    }
}
