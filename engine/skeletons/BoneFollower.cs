namespace Tidewarden.Engine;

/// <summary>Keeps its node on a bone of a skeleton.</summary>
public sealed class BoneFollower : Component
{
    /// <summary>The nearest above it, if none is named.</summary>
    [Bound] public Skeleton? Skeleton { get; set; }

    [Bound] public string Bone { get; set; } = "root";

    /// <summary>The bone's scale within its skeleton becomes the node's local one.</summary>
    [Bound] public bool FollowsScale { get; set; }

    protected override void Awake() => Skeleton ??= Node.Parent?.GetAbove<Skeleton>();

    protected override void LateUpdate()
    {
        if (Skeleton.Alive() is not { } skeleton || skeleton.FindBone(Bone) is not { } bone) return;
        Node.Position = skeleton.ToWorld(bone.Translation);
        if (FollowsScale) Node.LocalScale = new Vector3(bone.X.Length(), bone.Y.Length(), 1);

        // A mirrored skeleton turns the other way round.
        Vector3 scale = skeleton.Node.WorldScale;
        float angle = MathF.Atan2(bone.M12, bone.M11) * (scale.X * scale.Y < 0 ? -1 : 1);
        Node.Rotation = skeleton.Node.Rotation * Quaternion.CreateFromAxisAngle(Vector3.UnitZ, angle);
    }
}
