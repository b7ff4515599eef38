namespace Tidewarden.Client;

/// <summary>Stars that fly from a place in a window into the star counter.</summary>
public sealed record StarFlyForUIParam(Vector3 StartPosition, int FlyNum, float StartScale);
