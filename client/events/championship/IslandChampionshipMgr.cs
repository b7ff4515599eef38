namespace Tidewarden.Client;

/// <summary>The players' race for stars.</summary>
public sealed class IslandChampionshipMgr : ComponentSingleton<IslandChampionshipMgr>
{
    /// <summary>Null until it has been loaded.</summary>
    public Sprite? ScoreIconSprite => null;

    /// <summary>Whether wheel results of this type score in a running championship.</summary>
    public bool IsSocialTypeActive(string type) => false;

    /// <summary>From the flight of its points until the player's rise in rank has been shown.</summary>
    public bool IsWaitOrPlayingRankRise { get; internal set; }

    /// <summary>The championship's data has come.</summary>
    public bool Inited { get; internal set; }

    public IEnumerator Enter() => UIManager.Instance.OpenWin(WinID.IslandChampionshipEntryPanel);

    public IEnumerator TryPopReward() => UIManager.Instance.OpenWin(WinID.IslandChampionRewardPanel);

    [StartTask(StartStep.IslandChampionshipReward)]
    private static void AutoShowIslandChampionshipReward() =>
        GameStartTask.Queue(Instance.TryPopReward, () => GameStartTask.IsReadyForOffers && !GuideMgr.Instance.IsGuideing && Instance.Inited);
}
