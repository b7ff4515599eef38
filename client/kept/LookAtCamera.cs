namespace Tidewarden.Client;

/// <summary>Keeps something flat turned like the main camera.</summary>
public sealed class LookAtCamera : Component
{
    protected override void Update()
    {
        if (Camera.Main?.Node.Rotation is { } rotation && rotation != Node.Rotation) Node.Rotation = rotation;
    }
}
