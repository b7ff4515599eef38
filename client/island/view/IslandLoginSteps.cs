namespace Tidewarden.Client;

/// <summary>How the camera, the scenery and the player's island come into the main scene.</summary>
internal static class IslandLoginSteps
{
    [OnLogin(LoginStep.MainScene)]
    internal static void PlaceRigAndIsland()
    {
        MainSceneLayout.Place("Common/Scene/Camera", null, MainSceneLayout.Home);
        MainSceneLayout.Place("Common/Scene/SelfIsland", Global.MainScene, MainSceneLayout.Home);
    }

    [OnLogin(LoginStep.Background)]
    internal static IEnumerator LoadBackground() =>
        new Node("Background", Global.MainScene) { Position = MainSceneLayout.Home }.Add<MainSceneLoader>().Initialize();

    [OnLogin(LoginStep.Island)]
    internal static IEnumerator BuildIsland()
    {
        Island island = Global.selfIsland!;
        island.Data = Global.islandData;
        return island.CreatIsland();
    }

    /// <summary>The tutorial chooses its own page.</summary>
    [OnLogin(LoginStep.CameraToWheel)]
    internal static IEnumerator? TurnToWheel() => Global.userData.IsOnNoviceGuide ? null : Global.Camera?.Play(CameraStatus.Wheel);
}
