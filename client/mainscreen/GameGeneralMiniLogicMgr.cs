namespace Tidewarden.Client;

/// <summary>The small features of the main screen that have no manager of their own.</summary>
public sealed class GameGeneralMiniLogicMgr : ComponentSingleton<GameGeneralMiniLogicMgr>
{
    /// <summary>How many notices of each kind this login has seen.</summary>
    public int beAttackCount, beStealCount;

    private readonly Listeners _listeners = new();

    public bool IsInSubscription { get; set; }

    /// <summary>A guest is far enough to be asked for an account. False until the client settings are there.</summary>
    public bool IsReachPlatformBonusIsland =>
        DynamicConfig.IsConfigBack && Global.islandData.islandId >= DynamicConfig.GetInt(DynamicConfigKeys.ShowPlatformBonusIslandId);

    private static string Today => Utils.GetDate("yyyyMMdd");

    private static int FriendGiftPopsToday =>
        UserPrefs.GetString(PrefsKeys.AutoPopFriendSendEnergy).Split('|') is [var date, var count] && date == Today
        && int.TryParse(count, out int pops) ? pops : 0;

    /// <summary>True while the friends' window may still open by itself today.</summary>
    public bool IsReachPopFriendSendEnergyTimesLimit() => FriendGiftPopsToday < FriendSendEnergyMgr.Instance.DailyPopLimit;

    public void RecordPopFriendSendEnergyTimes() => UserPrefs.SetString(PrefsKeys.AutoPopFriendSendEnergy, $"{Today}|{FriendGiftPopsToday + 1}");

    protected override void OnAwake() => _listeners.On(EventNames.UpdateNoticeNum, RefreshMenuNotice);

    protected override void OnDestroy() => _listeners.Clear();

    private static void RefreshMenuNotice() =>
        EventCenter.Invoke(EventNames.UpdateMenuNotice, MessageCenterMgr.Instance.HasNotice || FeedbackPanel.FeedbackNoticeVisible);

    [StartTask(StartStep.Subscription)]
    private static void InitSubscriptionStatus(JsonNode? reply) => Instance.IsInSubscription = reply.GetInt("isSubscribeReward") > 0;

    /// <summary>Would show the entrance of the reply's gift bag, but the server offers none yet.</summary>
    [StartTask(StartStep.SceneGiftBagEntrance)]
    private static void CheckSceneGiftBagEntrance()
    {
    }
}
