namespace Tidewarden.Client;

/// <summary>The camera rig, on the node "Camera".</summary>
public sealed class GameCamera : Component
{
    public CameraStatus Status { get; internal set; }

    public bool IsAlmostPlayOrIsland => Status is CameraStatus.Build or CameraStatus.FinishIslandShare or CameraStatus.Wheel;
}
