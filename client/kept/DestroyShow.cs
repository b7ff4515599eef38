namespace Tidewarden.Client;

/// <summary>Switches its node off once it has sunk to the sea.</summary>
public sealed class DestroyShow : Component
{
    protected override void Update() => Node.SetActive(Node.LocalPosition.Y > Global.seaPlaneY);
}
