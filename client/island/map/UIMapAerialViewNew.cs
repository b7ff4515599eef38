namespace Tidewarden.Client;

/// <summary>The sea chart. Until it is drawn, the player is shown the own island.</summary>
public static class UIMapAerialViewNew
{
    public static IEnumerator Show() => JumpInfoHelper.Turn(NavigationPageIndex.Build, CameraStatus.Build);
}
