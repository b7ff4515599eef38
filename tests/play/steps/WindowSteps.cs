using Tidewarden.Client;

namespace Tidewarden.Play;

/// <summary>Windows by id, without the way that a player takes to them.</summary>
public static class WindowSteps
{
    [Step("open", "opens a window by its id, with the open parameter of its [WindowSample] method if it has one")]
    public static PlaySession Open(this PlaySession play, WinID id) => play.Open(id, SampleOf(id));

    public static PlaySession Open(this PlaySession play, WinID id, object? openParams, Action<object?>? onClose = null)
    {
        UIManager windows = UIManager.Instance ?? throw new PlayFailure("the game has not started");
        if (!WinConfig.WinPrefabPathDict.ContainsKey(id)) throw new PlayFailure($"{id} has no template");
        Routine opening =
            CoroutineProxy.Start(WinConfig.IsCommon(id) ? windows.OpenCommonWin(id, onClose, openParams) : windows.OpenWin(id, onClose, openParams));
        return play.Until(() => opening.IsDone, () => $"{id} has not opened").Frames(1);
    }

    [Step("close", "closes the windows of an id and waits until they are gone")]
    public static PlaySession Close(this PlaySession play, WinID id)
    {
        UIManager.Instance.CloseWin(id);
        return play.Until(() => !UIManager.Instance.IsWinOpened(id), () => $"{id} is still there");
    }

    [Step("expect-window", "this window is the front one")]
    public static PlaySession ExpectWindow(this PlaySession play, WinID id, double limit = PlaySession.DefaultLimit) =>
        play.Until(() => UIManager.Instance?.CurrentWinId == id, () => $"the front window is {UIManager.Instance?.CurrentWinId}", limit);

    [Step("expect-quit", "the game has asked to end")]
    public static PlaySession ExpectQuit(this PlaySession play) => play.Until(() => Application.QuitRequested, () => "the game goes on", limit: 1);

    [Step("curtain", "draws a curtain, leaf or cloud, over the screen; none takes it away")]
    private static void Curtain(PlaySession play, string kind)
    {
        CloudManage curtains = Global.Camera?.Cloud ?? throw new PlayFailure("there is no game camera");
        if (kind == "none") curtains.Hide();
        else CoroutineProxy.Start(curtains.Show(kind == nameof(CloudManage.leaf) ? CloudManage.leaf : CloudManage.cloud));
        play.Frames(1);
    }

    /// <summary>All that can be opened now: not the login window, nor those that stand already.</summary>
    public static WinID[] Closed() => [.. WinConfig.WinPrefabPathDict.Keys.Where(id => id != WinID.UILogin && !UIManager.Instance.IsWinOpened(id))];

    public static object? SampleOf(WinID id) =>
        TypeScan.MarkedStaticMethods<WindowSampleAttribute>().FirstOrDefault(sample => sample.Mark.Id == id).Method?.Invoke(null, null);
}
