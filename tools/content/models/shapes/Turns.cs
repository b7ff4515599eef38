namespace Tidewarden.Content;

/// <summary>Rotations in degrees, turning the way a node's angles do.</summary>
internal static class Turns
{
    public static Matrix4x4 X(float degrees) => Matrix4x4.CreateRotationX(float.DegreesToRadians(degrees));

    public static Matrix4x4 Y(float degrees) => Matrix4x4.CreateRotationY(float.DegreesToRadians(degrees));

    public static Matrix4x4 Z(float degrees) => Matrix4x4.CreateRotationZ(float.DegreesToRadians(degrees));

    /// <summary>The direction to a viewer in front of things (towards -z), so far above them and so far to the right.</summary>
    public static Vector3 ToViewer(float above, float right = 0) => Vector3.TransformNormal(-Vector3.UnitZ, X(above) * Y(-right));
}
