namespace Tidewarden.Client;

/// <summary>The battle against the sea monster.</summary>
public sealed class DungeonMgr : ComponentSingleton<DungeonMgr>
{
    /// <summary>For <see cref="EnterDungeon"/>: goes on to the list of friends' battles.</summary>
    public const int ThenFriendList = 400;

    /// <summary>The dungeon has been lost.</summary>
    public bool dungeonDefeat;

    /// <summary>Null until it has come.</summary>
    public DungeonData? Data => null;

    /// <summary>Offers to use the horns that were just bought.</summary>
    public void ShowSummonUsePanel()
    {
    }

    /// <summary>The player's own. There is none yet.</summary>
    public (string Id, long RemainHp, long TotalHp) CurrentBattle => ("", 0, 0);

    public bool IsInBattle() => false;

    public IEnumerator EnterDungeon(int then) => UIManager.Instance.OpenWin(then == ThenFriendList ? WinID.UIDungeonFriendList : WinID.UIDungeonRule);

    [Push("dungeon")]
    private static void DealWithWebsocket(JsonObject push)
    {
        if (push.GetString("type") == "over") Instance.dungeonDefeat = true;
        ActivityCenterMgr.Instance.RefreshActivityNotice(ActivityName.Dungeon);
    }
}

public sealed class DungeonData
{
    public bool isGuiding;
}
