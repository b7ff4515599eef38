namespace Tidewarden.Client;

/// <summary>The steps of stages 3 and 5. The short waits between them let the bar move and the new objects settle.</summary>
internal sealed class AssetsLoaderOnLogin(GameLoadingProgress progress, JsonNode? reply)
{
    private readonly Wait _waitInterval = Wait.Seconds(0.2f);

    public IEnumerator LoadAssetsAndGoToMainScene(LoginStatusProgressDetail detail)
    {
        detail.SetupSubStepNum(3);
        AudioPlayer.Instance.Preload();
        detail.MoveSubStep("LoadAssets");
        yield return Global.Assets.LoadAssets();

        detail.MoveSubStep("LoadScene");
        Routine scene = Scenes.Load(GameScenes.Main);
        yield return scene;
        if (scene.Failed) throw new InvalidOperationException("The main scene did not load");
        yield return LoginHooks.Await(LoginStep.MainScene, reply, detail);

        detail.MoveSubStep("LoadBackground");
        yield return LoginHooks.Await(LoginStep.Background, reply, detail);
        progress.SetSubProgress(GameLoadingProgress.Scene, 1);
    }

    public IEnumerator LoadAndInitializeMainUI(LoginStatusProgressDetail detail)
    {
        detail.SetupSubStepNum(6);
        yield return _waitInterval;
        detail.MoveSubStep("LoadUINavigationPage");
        yield return LoginHooks.Await(LoginStep.NavigationPage, reply, detail);
        yield return _waitInterval;

        detail.MoveSubStep("LoadUIMain");
        yield return LoginHooks.Await(LoginStep.UIMain, reply, detail);
        detail.MoveSubStep("LoadUIIsland");
        yield return LoginHooks.Await(LoginStep.UIIsland, reply, detail);
        detail.MoveSubStep("LoadUIMainEntrance");
        yield return LoginHooks.Await(LoginStep.UIMainEntrance, reply, detail);
        yield return _waitInterval;

        detail.MoveSubStep("LoadUIMenu");
        yield return _waitInterval;
        detail.MoveSubStep("PreLoadWinResource");
        UIManager.Instance.PreLoadWinResource();
        progress.SetSubProgress(GameLoadingProgress.Initialize, 1);
    }

    public IEnumerator LoadAndInitGameModules(LoginStatusProgressDetail detail)
    {
        yield return LoginHooks.Await(LoginStep.Guides, reply, detail);
        yield return _waitInterval;
        foreach (LoginStep module in (LoginStep[])[LoginStep.Wheel, LoginStep.Island, LoginStep.UIBuild])
        {
            detail.MoveStep(module.ToString());
            yield return LoginHooks.Await(module, reply, detail);
            yield return _waitInterval;
        }

        progress.SetSubProgress(GameLoadingProgress.AssetBundleInitialize, 1);
    }
}
