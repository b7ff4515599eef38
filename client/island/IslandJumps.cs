namespace Tidewarden.Client;

/// <summary>The jumps to the island and the sea chart.</summary>
internal static class IslandJumps
{
    [Jump(JumpType.Island, ClosesDialogs = true)]
    private static IEnumerator ToIsland() => JumpInfoHelper.Turn(NavigationPageIndex.Build, CameraStatus.Build);

    [Jump(JumpType.BuildIsland, ClosesDialogs = true)]
    private static IEnumerator ToBuildIsland()
    {
        yield return ToIsland();
        if (NavigationMgr.Instance.IsOnBuildPage) BuildMgr.Instance.Show();
    }

    [Jump(JumpType.Map, ClosesDialogs = true)]
    [Jump(JumpType.CheckSelfIsland, ClosesDialogs = true)]
    private static IEnumerator ToMap() => UIMapAerialViewNew.Show();

    [Jump(JumpType.PlanetUpgrade, Activity = ActivityName.PlanetUpgrade)]
    private static IEnumerator ToPlanetUpgrade() => JumpInfoHelper.Open(WinID.UIPlanetUpgrade);
}
