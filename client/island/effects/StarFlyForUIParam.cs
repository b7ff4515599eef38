namespace Tidewarden.Client;

/// <summary>Stars that fly from a place in a window into the star counter.</summary>
public sealed record StarFlyForUIParam(Vector3 StartPosition, int FlyNum, float StartScale)
{
    /// <summary>For <see cref="UserPropertyData.AddGain"/>. Stars that fly long after their reply take its <see cref="TotalStamps.Of"/>.</summary>
    public double KnownAt { get; init; } = Global.userData.Stamps.Now;
}
