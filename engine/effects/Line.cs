namespace Tidewarden.Engine;

/// <summary>A band through given places.</summary>
public sealed class Line : Band
{
    /// <summary>In the node's space, or in the world's.</summary>
    [Bound] public List<Vector3> Points { get; set; } = [];

    [Bound] public bool WorldSpace { get; set; }

    internal override void Build(QuadMesh mesh, Quaternion facing)
    {
        using var strip = ScratchList<StripPoint>.Take();
        for (int i = 0; i < Points.Count; i++)
            strip.Items.Add(PointAt(WorldSpace ? Points[i] : Node.ToWorld(Points[i]), i / Math.Max(1f, Points.Count - 1)));
        Strip.Add(mesh, strip.Items, Sprite, facing);
    }
}
