namespace Tidewarden.Client;

/// <summary>
/// A window with a scene of its own, under which the main screen's cameras rest. Whatever closes it, the player gets the main screen back.
/// </summary>
public abstract class SceneWin : UIWin
{
    /// <summary>A routine, for behind a curtain: opens the window, and lays the cameras to rest once it stands.</summary>
    public static IEnumerator Enter(WinID id, object? openParams = null, Action<object?>? onWinClose = null)
    {
        yield return UIManager.Instance.OpenWin(id, onWinClose, openParams);
        if (!IsOpen(id)) yield break;
        yield return Global.Camera!.Play(CameraStatus.Disable);
        if (!IsOpen(id)) WakeCameras(); // it was closed while they were still on their way
    }

    protected override void OnClose()
    {
        base.OnClose();
        WakeCameras();
    }

    private static bool IsOpen(WinID id) => UIManager.Instance.GetWinInstance(id) is { IsOpened: true };

    // A jump that has closed the window may have sent them elsewhere already.
    private static void WakeCameras()
    {
        if (Global.gameStatus == GameStatus.Playing && Global.Camera is { Status: CameraStatus.Disable } camera)
            CoroutineProxy.Start(camera.Play(CameraStatus.Main));
    }
}
