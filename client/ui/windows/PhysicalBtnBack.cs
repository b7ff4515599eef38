namespace Tidewarden.Client;

/// <summary>
/// The back key: it closes an open drop-down list, a notice in front, or the front window. With none it leads from the build page to the
/// wheel, from there out of the game, and does nothing on the other pages. It leaves the login page only once there are buttons on it.
/// </summary>
public sealed class PhysicalBtnBack
{
    private static PhysicalBtnBack? s_backButton;

    // The front one first.
    private readonly List<BackInfo> _list = [];
    private readonly Listeners _listeners = new();

    static PhysicalBtnBack() => World.Resetting += () => s_backButton = null;

    public static bool IsDisableBackButton =>
        GameStateMgr.Instance is { InputEnabled.Value: false } or { PhysicalBtnBackEnabled.Value: false }
        || FindNewIslandMgr.Instance is { IsPlayingFindIsland: true }
        || GuideMgr.Instance.IsGuideing
        || Global.Camera is { IsPlaying: true } or { Cloud.Visible: true };

    /// <summary>A window, a notice or a dialog waits for the player.</summary>
    public static bool IsAnythingOpen => s_backButton is { _list.Count: > 0 };

    private static bool IsContentEnabled => GameStateMgr.Instance is { ContentEnabled.Value: true };

    /// <summary>Begins with an empty stack.</summary>
    [OnLogin(LoginStep.InitBackKey)]
    public static void Init()
    {
        s_backButton?._listeners.Clear();
        s_backButton = new PhysicalBtnBack();
        s_backButton._listeners.On<BackInfo>(EventNames.OpenWindow, s_backButton.OnWindowOpen);
        s_backButton._listeners.On<BackInfo>(EventNames.CloseWindow, s_backButton.OnWindowClose);
    }

    [OnLogin(LoginStep.BackKeyPressed)]
    public static void OnClick()
    {
        if (s_backButton is not { _list.Count: var count } || IsDisableBackButton) return;
        Debug.Log($"On AndroidBtnBack Click, list.count={count}, game status={Global.gameStatus}ContentEnabled, ={IsContentEnabled}");
        if (Dropdown.Opened is { } list)
        {
            list.Close();
            return;
        }
        if (UIInform.HideLast()) return;
        if (count > 0)
        {
            DisposeWindow();
        }
        else if (Global.gameStatus == GameStatus.Login && LoginMgr.Instance?.LoginUI is { TakesChoice: true })
        {
            Utils.QuitGame();
        }
        else if (Global.gameStatus == GameStatus.Playing && IsContentEnabled)
        {
            DisposeCamera();
        }
    }

    public static void DisposeWindow()
    {
        s_backButton?._list.FirstOrDefault()?.close?.Invoke();
        s_backButton?._list.FirstOrDefault()?.open?.Invoke();
    }

    public static void DisposeCamera()
    {
        if (NavigationMgr.Instance.IsOnWheelPage)
            GameGeneralMiniLogicMgr.Instance.ShowQuitPanel(QuitSource.AndroidBackBtn);
        else if (NavigationMgr.Instance.IsOnBuildPage && Global.Camera is { } camera)
            CoroutineProxy.Start(camera.Play(CameraStatus.Wheel));
    }

    private void OnWindowOpen(BackInfo info)
    {
        Remove(info.name);
        _list.Insert(0, info);
    }

    private void OnWindowClose(BackInfo info)
    {
        if (info.isCleanList) _list.Clear();
        else Remove(info.name);
    }

    private void Remove(string name) => _list.RemoveAll(entry => entry.name == name);
}
