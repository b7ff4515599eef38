namespace Tidewarden.Engine;

/// <summary>A corner of a <see cref="Mesh"/>. Which members count depends on the <see cref="Surface"/> that draws it.</summary>
public record struct Vertex(Vector3 Position, Vector4 Color)
{
    /// <summary>A vertex is this many floats, in the order of its members; the file and the graphics card both rely on it.</summary>
    internal const int Floats = 15;

    public Vector3 Position = Position;

    /// <summary>Red, green, blue and alpha, 0..1.</summary>
    public Vector4 Color = Color;

    public Vector3 Normal;
    public Vector2 Uv;

    /// <summary>How far the wind moves it, 0..1.</summary>
    public float Sway;

    /// <summary>The part of its colour that ignores light and haze, 0..1.</summary>
    public float Glow;

    /// <summary>The strength of its highlight, 0..1.</summary>
    public float Gloss;
}
