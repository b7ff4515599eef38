namespace Tidewarden.Client;

/// <summary>The camera rig, on the node "Camera".</summary>
public sealed class GameCamera : Component
{
    public CameraStatus Status { get; internal set; }

    public bool IsAlmostPlayOrIsland => Status is CameraStatus.Build or CameraStatus.FinishIslandShare or CameraStatus.Wheel;

    public bool IsPlaying { get; private set; }

    public CloudManage Cloud => Node.GetOrAdd<CloudManage>();

    public IEnumerator Play(CameraStatus status)
    {
        Status = status;
        yield break;
    }
}
