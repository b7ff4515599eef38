namespace Tidewarden.Engine;

public readonly record struct Ray(Vector3 Origin, Vector3 Direction)
{
    public Vector3 At(float distance) => Origin + Direction * distance;

    /// <summary>The same ray in a node's own space, with the same distances along it. False when the node is scaled to nothing.</summary>
    public bool TryToLocal(Node node, out Ray local)
    {
        bool found = Matrix4x4.Invert(node.LocalToWorld, out Matrix4x4 inverse);
        local = new Ray(Vector3.Transform(Origin, inverse), Vector3.TransformNormal(Direction, inverse));
        return found;
    }

    /// <summary>Where it meets the plane of a node, in the node's own space.</summary>
    public bool TryHitPlane(Node node, out Vector2 point)
    {
        // Solved without the node's z axis, which flat things often scale to nothing.
        ref readonly Matrix4x4 m = ref node.LocalToWorld;
        Vector3 right = new(m.M11, m.M12, m.M13);
        Vector3 up = new(m.M21, m.M22, m.M23);
        Vector3 offset = Origin - m.Translation;
        Vector3 across = Vector3.Cross(up, Direction);
        float volume = Vector3.Dot(right, across);
        point = volume == 0 ? default : new Vector2(Vector3.Dot(offset, across), Vector3.Dot(offset, Vector3.Cross(Direction, right))) / volume;
        return volume != 0;
    }
}
