namespace Tidewarden.Client;

/// <summary>The usual conditions of tasks.</summary>
public static class TaskPredicate
{
    public static bool IsAlmostPlayOrIsland() => Global.Camera?.IsAlmostPlayOrIsland ?? false;

    public static bool CameraAtPlay() => Global.Camera != null && NavigationMgr.Instance?.IsOnWheelPage == true;

    public static bool CameraAtIsland() => Global.Camera != null && NavigationMgr.Instance?.IsOnBuildPage == true;
}
