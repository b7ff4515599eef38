namespace Tidewarden.Engine;

public sealed class BoxCollider : Collider
{
    [Bound] public Vector3 Size { get; set; } = Vector3.One;

    private Vector3 HalfSize => Vector3.Abs(Size * Node.WorldScale) / 2;

    internal override float? FirstTouch(Vector3 from, Vector3 to, Collider moving)
    {
        Quaternion back = Quaternion.Inverse(Node.Rotation);
        Vector3 reach = HalfSize + new Vector3(moving.Reach(Node.Right), moving.Reach(Node.Up), moving.Reach(Node.Forward));
        return Sweep.AgainstBox(Vector3.Transform(from - WorldCenter, back), Vector3.Transform(to - WorldCenter, back), reach);
    }

    internal override float Reach(Vector3 direction) =>
        Vector3.Dot(Vector3.Abs(Vector3.Transform(direction, Quaternion.Inverse(Node.Rotation))), HalfSize);
}
