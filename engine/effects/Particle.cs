namespace Tidewarden.Engine;

/// <summary>Lengths are points in the space of its emitter, angles degrees.</summary>
internal struct Particle
{
    /// <summary>The emitter's space as it was at birth, for a particle that stays behind in the world.</summary>
    public Matrix4x4 BirthSpace;
    public Vector3 Position;
    public Vector3 Velocity;
    public Vector3 Down;
    public float Age;
    public float Life;
    public float Size;
    public float Angle;
    public float Spin;
    public float Tumble;
    public Color Color;
    public Sprite? Sprite;
}
