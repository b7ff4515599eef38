namespace Tidewarden.Client;

/// <summary>Which page of the bottom bar is shown.</summary>
public sealed class NavigationMgr : ComponentSingleton<NavigationMgr>
{
    public int CurrentPageIndex { get; internal set; } = 2;

    public bool IsOnWheelPage => CurrentPageIndex == 2 && Global.Camera?.Status == CameraStatus.Wheel;

    public bool IsOnBuildPage => CurrentPageIndex == 3 && Global.Camera?.Status == CameraStatus.Build;
}
