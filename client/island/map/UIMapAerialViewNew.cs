namespace Tidewarden.Client;

/// <summary>The sea chart. Until it is drawn it never loads: a voyage goes without it, and a visitor is shown the own island.</summary>
public sealed class UIMapAerialViewNew
{
    /// <summary>A routine. Exactly one of the last two actions is called.</summary>
    /// <param name="playingFindNewIslandAnimation">It waits out of sight for <see cref="ShowOnPlayFindNewIsland"/>.</param>
    public static IEnumerator Show(
        Action? onGoBack = null, bool playingFindNewIslandAnimation = false, Action<UIMapAerialViewNew>? onLoaded = null, Action? onFail = null)
    {
        onFail?.Invoke();
        if (playingFindNewIslandAnimation) yield break;
        if (NavigationMgr.Instance.IsOnBuildPage) TopTip.Show(Language.GetText("Kit.notBuilt"));
        yield return JumpInfoHelper.Turn(NavigationPageIndex.Build, CameraStatus.Build);
        onGoBack?.Invoke();
    }

    /// <summary>A routine. The action is called once the chart no longer covers the sky.</summary>
    public static IEnumerator GoBackAndDestroy(Action? onSkyShowing)
    {
        // The island's camera has made way for a chart that never came.
        Global.Camera?.GetCamera(GameCamera.Build).Enabled = true;
        onSkyShowing?.Invoke();
        yield break;
    }

    /// <summary>A routine: reveals the next island.</summary>
    public IEnumerator ShowOnPlayFindNewIsland()
    {
        yield break;
    }
}
