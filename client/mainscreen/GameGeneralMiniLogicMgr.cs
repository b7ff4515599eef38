namespace Tidewarden.Client;

/// <summary>The small features of the main screen that have no manager of their own.</summary>
public sealed class GameGeneralMiniLogicMgr : ComponentSingleton<GameGeneralMiniLogicMgr>
{
    /// <summary>How many notices of each kind this login has seen.</summary>
    public int beAttackCount, beStealCount;

    private readonly Listeners _listeners = new();
    private List<MenuFunctionData>? _listMenuData;

    public bool IsInSubscription { get; set; }

    /// <summary>A guest is far enough to be asked for an account. False until the client settings are there.</summary>
    public bool IsReachPlatformBonusIsland =>
        DynamicConfig.IsConfigBack && Global.islandData.islandId >= DynamicConfig.GetInt(DynamicConfigKeys.ShowPlatformBonusIslandId);

    private static string Today => Utils.GetDate("yyyyMMdd");

    private static string[] AskedToday => UserPrefs.GetString(PrefsKeys.addFriendRecord).Split(',') is [var date, .. var uids] && date == Today ? uids : [];

    private static int FriendGiftPopsToday =>
        UserPrefs.GetString(PrefsKeys.AutoPopFriendSendEnergy).Split('|') is [var date, var count] && date == Today
        && int.TryParse(count, out int pops) ? pops : 0;

    /// <summary>True while the friends' window may still open by itself today.</summary>
    public bool IsReachPopFriendSendEnergyTimesLimit() => FriendGiftPopsToday < FriendSendEnergyMgr.Instance.AutoPopDailyLimitTimes;

    /// <summary>Would arm the hints for an idle player.</summary>
    public void CheckIdleGuide(bool contentEnabled)
    {
    }

    public void RecordPopFriendSendEnergyTimes() => UserPrefs.SetString(PrefsKeys.AutoPopFriendSendEnergy, $"{Today}|{FriendGiftPopsToday + 1}");

    public void ResetPopFriendSendEnergyTimes() => UserPrefs.SetString(PrefsKeys.AutoPopFriendSendEnergy, $"{Today}|0");

    /// <summary>The entries of the menu, in their order.</summary>
    public IReadOnlyList<MenuFunctionData> GetMenuFucData() => _listMenuData ??= [new MenuFriendData(), new MenuRankData(), new MenuBadguyData(), new MenuSettingData()];

    /// <summary>Notes whom the player has asked today to be a friend.</summary>
    public void RecordAddFriend(params int[] uids)
    {
        UserPrefs.SetString(PrefsKeys.addFriendRecord, string.Join(',', [Today, .. AskedToday, .. uids.Select(uid => $"{uid}")]));
        UserPrefs.Save();
    }

    public bool IsAddedToday(int uid) => AskedToday.Contains($"{uid}");

    /// <summary>What a share of this type brings. The server offers nothing for shares yet.</summary>
    public ShareReward? GetRewardConfig(string shareType, string shareChannel, bool requestOnNoData) => null;

    /// <summary>A routine. The callback hears whether the reward was paid.</summary>
    public IEnumerator RequestShareReward(string shareType, string shareChannel, Action<bool>? callback)
    {
        callback?.Invoke(false);
        yield break;
    }

    protected override void OnAwake() => _listeners.On(EventNames.UpdateNoticeNum, RefreshMenuNotice);

    protected override void OnDestroy() => _listeners.Clear();

    private void RefreshMenuNotice() => EventCenter.Invoke(EventNames.UpdateMenuNotice,
        MessageCenterMgr.Instance.HasNotice || GetMenuFucData().Any(entry => entry.SetupNotice(_ => { })));

    [StartTask(StartStep.Subscription)]
    private static void InitSubscriptionStatus(JsonNode? reply) => Instance.IsInSubscription = reply.GetInt("isSubscribeReward") > 0;

    /// <summary>Would show the entrance of the reply's gift bag, but the server offers none yet.</summary>
    [StartTask(StartStep.SceneGiftBagEntrance)]
    private static void CheckSceneGiftBagEntrance()
    {
    }
}
