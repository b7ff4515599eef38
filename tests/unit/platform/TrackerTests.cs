using Tidewarden.Wire;

namespace Tidewarden.UnitTests;

public sealed class TrackerTests : WorldTest
{
    private readonly ScriptedTransport _web = new(_ => new WebAnswer(200, ""));

    public TrackerTests()
    {
        Web.Transport = _web;
        Global.userData.uid = 7;
        Global.islandData.islandId = 4;
        Global.loginType = LoginType.Guest;
        new Node("Managers").Add<TrackerReportMgr>();
    }

    private static (Action<TrackerReportMgr> Report, string Written)[] Milestones =>
    [
        (it => it.ReportCompletedRegistration(), "CompletedRegistration"),
        (it => it.ReportLogin(), "signed_in LoginType=Guest"),
        (it => it.ReportStartedTutorial(), "tutorial_started"),
        (it => it.ReportCompletedTutorial(), "tutorial_finished"),
        (it => it.ReportUnlockedAchievement("pet"), "achievement_unlocked achievement=pet"),
        (it => it.ReportSendInvite(), "Invite"),
        (it => it.ReportJoinUnion(), "group_joined"),
        (it => it.ReportPayFailed("11"), "PayFailed ErrorCode=11 player=7"),
        (it => it.ReportSendMessenger(), "Messenger"),
        (it => it.ReportSystemShare(), "SystemShare"),
        (it => it.ReportOpenStoreUI(), "OpenStoreUI"),
        (it => it.ReportRewardedAdFinish(), "RewardedAdFinish"),
        (it => it.ReportInterstitialAdFinish(), "InterstitialAdFinish"),
        (it => it.ReportGainStar(105), "GainStar StarNum=105"),
        (it => it.ReportGainStar(56), ""),
        (it => it.ReportAttack(5), "Attack Type=SecondDegreeFriend"),
        (it => it.ReportUpgradeMine(), "UpgradeMine"),
        (it => it.ReportUsePet(2), "UsePet PetId=2"),
        (it => it.ReportSendChat(3), "SendChat Type=Union"),
        (it => it.ReportSendEnergy(6), "SendEnergy SendCount=6"),
        (it => it.ReportOpenGuardCardUI(), "OpenGuardCardUI"),
        (it => it.ReportCheckMap(), "CheckMap"),
        (it => it.ReportCompleteGuardCard(8), "CompleteGuardCard GroupId=8"),
        (_ => EventCenter.Invoke(EventNames.NewIsland), "level_reached player=7 level=4"),
        (_ => Trade(ShopType.GuardCardBoxDiamond), "BuyGuardCardBox item=box category=3"),
        (_ => Trade(ShopType.Prop), ""),
        (_ => Change("money", 100, 150), "currency_earned amount=50 currency=money"),
        (_ => Change("tili", 150, 100), "currency_spent amount=50 currency=tili"),
        (_ => Change("star", 1, 2), ""),
    ];

    [Fact]
    public void Each_milestone_is_its_event()
    {
        foreach ((Action<TrackerReportMgr> report, string written) in Milestones)
        {
            report(TrackerReportMgr.Instance);
            Assert.Equal(written == "" ? [] : [written + " user=7"], Posted());
        }
    }

    [Theory]
    [InlineData(2, "SecondStart")]
    [InlineData(30, "D2Retention, Retention DayNum=2")]
    [InlineData(50, "Retention DayNum=3")]
    [InlineData(80, "")]
    [InlineData(150, "D7Retention, Retention DayNum=7")]
    [InlineData(-30, "")]
    public void A_login_counts_the_days_since_the_registration(int hours, string events)
    {
        AdjustEventTracker tracker = Started();
        tracker.CompleteRegistration();
        Assert.Matches("^CompletedRegistration userid=7 event=[a-z0-9]{6} app=q7m2xk9v4tbw environment=production$", Assert.Single(Posted()));
        SteppedClock.Advance(hours * 3600);
        tracker.Login();
        Assert.Equal(events, Names(Posted()));
    }

    [Theory]
    [InlineData(Platform.Corvane, SubPlatform.None, 11, 48, "AchievedLevel, PassIsland_10")]
    [InlineData(Platform.Corvane, SubPlatform.None, 12, 48, "AchievedLevel")]
    [InlineData(Platform.Corvane, SubPlatform.Brackenhold, 6, 14, "AchievedLevel")]
    [InlineData(Platform.Zarir, SubPlatform.None, 2, 0, "")]
    public void Only_events_with_a_token_are_sent(Platform platform, SubPlatform product, int island, int tokens, string events)
    {
        Global.platform = platform;
        GameSettings.Instance.subPlatform = product;
        Started().AchieveLevel(island);
        Assert.Equal((tokens, events), (AttributionTokens.OfThisBuild().EventTokens.Values.Distinct().Count(), Names(Posted())));
    }

    private static AdjustEventTracker Started()
    {
        var tracker = new AdjustEventTracker();
        tracker.Init(new Node("Root"));
        return tracker;
    }

    private static string Names(string[] lines) => string.Join(", ", lines.Select(line => line.Split([" event=", " user="], 2, default)[0]));

    private static void Trade(ShopType type) => EventCenter.Invoke(EventNames.TradeGoodsSucc,
        new ShopListItem { buyType = type, pid = "box", reward = new RewardDisplayInfo("guardCardBox", 1, 3).commonRewardData });

    private static void Change(string key, long from, long to) =>
        EventCenter.Invoke(EventNames.BeforePropertyChanged, new ValueChangedInfo(key, from, to));

    private string[] Posted()
    {
        World.StepSeconds(2.2);
        string[] lines = [.. _web.Requests.SelectMany(request => Form.Decode(request.Body)).Select(field => field.Value)];
        _web.Requests.Clear();
        return lines;
    }
}
