namespace Tidewarden.Engine;

/// <summary>
/// A gauge: its sprite shows up to a wavy surface, and never above its fill. In its material, x of "_Move" is how far the waves have
/// run (0..1), y the height of the surface (-0.5 at the foot, 0.5 at the top), and "_Width" the number of waves across it.
/// </summary>
public sealed class WaterImage : Image
{
    private const int Columns = 48;

    /// <summary>More than this many waves would fall between the columns.</summary>
    private const float MostWaves = Columns / 8f;

    private (Vector4 Move, float Waves) _built;

    public Material Material { get; } = new(Surface.Picture);

    /// <summary>As a part of the gauge's height.</summary>
    [Bound] public float WaveHeight { get; set => Change(ref field, value); } = 0.03f;

    private (Vector4 Move, float Waves) Wanted =>
        (Material.GetVector("_Move", new Vector4(0, Fill - 0.5f - WaveHeight, 0, 0)), Material.GetFloat("_Width", 1));

    protected override void OnPaint()
    {
        if (Wanted != _built) MarkChanged();
    }

    protected override void Build(QuadMesh mesh)
    {
        _built = Wanted;
        Box area = Rect.Area, picture = Sprite?.Uv ?? default;
        mesh.Texture = Sprite?.Texture ?? Texture.White;
        QuadCorner Corner(float x, float y) =>
            new(new Vector3(area.Min + area.Size * new Vector2(x, y), 0), picture.Min + picture.Size * new Vector2(x, y), Color.White);

        for (int column = 0; column < Columns; column++)
        {
            float left = (float)column / Columns, right = (column + 1f) / Columns;
            mesh.Add(Corner(left, 0), Corner(left, SurfaceAt(left)), Corner(right, SurfaceAt(right)), Corner(right, 0));
        }
    }

    private float SurfaceAt(float x)
    {
        float wave = float.SinPi(2 * (x * Math.Min(_built.Waves, MostWaves) + _built.Move.X));
        return Math.Clamp(_built.Move.Y + 0.5f + wave * WaveHeight, 0, Fill);
    }
}
