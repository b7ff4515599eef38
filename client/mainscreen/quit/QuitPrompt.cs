namespace Tidewarden.Client;

public enum QuitSource { None, Setting, AndroidBackBtn }

/// <summary>What a player who wants to leave is asked. A newcomer with coins to spend is first reminded to build with them.</summary>
public static class QuitPrompt
{
    extension(GameGeneralMiniLogicMgr manager)
    {
        public bool IsShowQuitPrePanel
        {
            get
            {
                BuildMgr.Instance.CalculateBuildNum();
                return NavigationMgr.Instance.IsOnWheelPage && Global.islandData.islandId is 1 or 2 && BuildMgr.Instance.CanBuildNum > 0;
            }
        }

        public void ShowQuitPanel(QuitSource qSource)
        {
            if (qSource == QuitSource.None) return;
            CoroutineProxy.Start(manager.IsShowQuitPrePanel ? OfferToBuild(qSource) : UIManager.Instance.OpenWin(WinID.UIQuit));
        }
    }

    private static IEnumerator OfferToBuild(QuitSource source)
    {
        if (source == QuitSource.Setting) UIManager.Instance.CloseWin(WinID.SettingsPanel);
        yield return UIConfirmOption.Show(new ConfirmOptionParam(
            Language.GetText("UI.QuitBuildOrMiner.tip"), leave => OnAnswer(source, leave),
            Language.GetText("UI.QuitBuildOrMiner.nousegold"), Language.GetText("UI.QuitBuildOrMiner.usegold"))
            { RecommendsCancel = true });
    }

    private static void OnAnswer(QuitSource source, bool leave)
    {
        if (!leave) CoroutineProxy.Start(ToBuild());
        else if (source == QuitSource.Setting) EventCenter.Invoke(EventNames.Logout);
        else Utils.QuitGame();
    }

    private static IEnumerator ToBuild()
    {
        if (BuildMgr.Instance.CanBuildNum <= 0 || Global.Camera is not { } camera) yield break;
        yield return camera.Play(CameraStatus.Build);
        BuildMgr.Instance.Show();
    }
}
