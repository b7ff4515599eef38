namespace Tidewarden.Client;

/// <summary>How the camera, the scenery and the player's island come into the main scene.</summary>
internal static class IslandLoginSteps
{
    [OnLogin(LoginStep.MainScene)]
    internal static void PlaceRigAndIsland()
    {
        Place("Common/Scene/Camera", null);
        Place("Common/Scene/SelfIsland", Global.MainScene);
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

    private static void Place(string template, Node? parent)
    {
        Node node = GameAssets.Load<Template>(template)!.Instantiate(parent, active: false);
        node.Position = MainSceneLayout.Home;
        node.SetActive(true);
    }
}
