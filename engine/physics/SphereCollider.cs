namespace Tidewarden.Engine;

public sealed class SphereCollider : Collider
{
    [Bound] public float Radius { get; set; } = 0.5f;

    private float WorldRadius
    {
        get
        {
            Vector3 scale = Vector3.Abs(Node.WorldScale);
            return Radius * Math.Max(scale.X, Math.Max(scale.Y, scale.Z));
        }
    }

    internal override float? FirstTouch(Vector3 from, Vector3 to, Collider moving)
    {
        Vector3 towards = WorldCenter - from;
        float reach = towards == Vector3.Zero ? 0 : moving.Reach(Vector3.Normalize(towards));
        return Sweep.AgainstSphere(from - WorldCenter, to - WorldCenter, WorldRadius + reach);
    }

    internal override float Reach(Vector3 direction) => WorldRadius;
}
