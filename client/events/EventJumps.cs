namespace Tidewarden.Client;

/// <summary>The jumps to the events.</summary>
internal static class EventJumps
{
    [Jump(JumpType.GoldIsland)]
    private static void ToGoldMine() => SavingPotMgr.Instance.Enter();

    [Jump(JumpType.Dungeon, Activity = ActivityName.Dungeon, ClosesDialogs = true)]
    private static IEnumerator ToDungeon() => DungeonMgr.Instance.EnterDungeon(0);

    [Jump(JumpType.DungeonFriendList, Activity = ActivityName.Dungeon, ClosesDialogs = true)]
    private static IEnumerator ToDungeonFriends() => DungeonMgr.Instance.EnterDungeon(DungeonMgr.ThenFriendList);

    [Jump(JumpType.Puzzle)]
    private static IEnumerator ToPuzzle() => UIPuzzle.Enter();

    [Jump(JumpType.VadedIvor, Activity = ActivityName.VadedIvor, ClosesDialogs = true)]
    private static void ToVadedIvor() => EventCenter.Invoke(EventNames.VadedIvorEnter);

    [Jump(JumpType.IslandChampionship, Activity = ActivityName.IslandChampion)]
    private static IEnumerator ToIslandChampion() => IslandChampionshipMgr.Instance.Enter();

    [Jump(JumpType.WishTree)]
    private static IEnumerator ToWishTree() => WishTreeMgr.Instance.OpenWin();

    [Jump(JumpType.IndentMission, Activity = ActivityName.IndentMission)]
    private static IEnumerator ToIndentMission() => JumpInfoHelper.Open(WinID.UIIndentMission);

    [Jump(JumpType.SmashEggs)]
    private static void ToSmashEggs() => SmashEggsMgr.Instance.ToSmashEggs();

    [Jump(JumpType.RazurLottery)]
    private static IEnumerator ToRazurLottery() => RazurLotteryMgr.Instance.OpenRazurLotteryPanel();

    [Jump(JumpType.ScratchCard, Activity = ActivityName.ScratchCard)]
    private static IEnumerator ToScratchCardPanel()
    {
        yield return ScratchCardMgr.Instance.FreshDataAndUI();
        if (ScratchCardMgr.Instance.IsDataUpdated) yield return JumpInfoHelper.Open(WinID.UIScratchCard);
        else TopTip.Show(Language.GetText("ScratchCard.WrongData"));
    }
}
