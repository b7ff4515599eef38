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
        string question = Language.GetText("UI.QuitBuildOrMiner.tip");
        string yes = Language.GetText("UI.QuitBuildOrMiner.nousegold");
        string no = Language.GetText("UI.QuitBuildOrMiner.usegold");
        var param = new ConfirmOptionParam(question, leave => OnAnswer(source, leave), yes, no) { RecommendsCancel = true };
        yield return UIConfirmOption.Show(param);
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
