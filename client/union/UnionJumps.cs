namespace Tidewarden.Client;

/// <summary>The jumps to the union. Where its panel is up already, they only choose a tab.</summary>
internal static class UnionJumps
{
    private const int TargetsTab = 0, HomeTab = 1, RaceTab = 3;

    [Jump(JumpType.UnionTask, Function = FunctionIds.Union)]
    private static IEnumerator ToUnionTask() => ToTab(TargetsTab, UnionManager.Instance.IsUnionPanel);

    [Jump(JumpType.Union, Function = FunctionIds.Union)]
    private static IEnumerator ToUnion() => ToTab(HomeTab, UnionManager.Instance.IsUnionPanel);

    [Jump(JumpType.UnionCompetition_join, Function = FunctionIds.Union)]
    [Jump(JumpType.UnionCompetition_finish, Function = FunctionIds.Union)]
    private static IEnumerator ToUnionCompetition() => ToTab(RaceTab, UIManager.Instance.IsWinOpened(WinID.UnionMainPanel));

    [Jump(JumpType.UnionInfo, Function = FunctionIds.Union)]
    private static void ToUnionInfo() => CoroutineProxy.Start(JumpInfoHelper.Open(WinID.UnionInfoPanel, UnionData.Instance.MyData));

    [Jump(JumpType.UnionChampion, Activity = ActivityName.UnionChampionShip)]
    private static IEnumerator ToUnionChampion() => JumpInfoHelper.Open(WinID.UnionChampionshipRankPanel);

    private static IEnumerator ToTab(int tab, bool isPanelUp)
    {
        if (isPanelUp) EventCenter.Invoke(EventNames.ToUnionPanel, tab);
        else yield return UnionManager.Instance.EnterUnion();
    }
}
