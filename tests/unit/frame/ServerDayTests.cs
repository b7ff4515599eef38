using System.Text.Json.Nodes;

namespace Tidewarden.UnitTests;

public sealed class ServerDayTests : WorldTest
{
    private const long Midnight = 1_767_225_600; // 1 January 2026, UTC; the device's clock says June
    private const int Day = NewDays.SecondPerDay, Hour = NewDays.SecondPerHour;

    [Theory]
    [InlineData(8, 16 * Hour + 2400, 84_000)]
    [InlineData(8, 15 * Hour + 2400, 1200)]
    [InlineData(0, 0, 0)]
    [InlineData(-5, 4 * Hour, Hour)]
    public void The_day_ends_at_the_servers_midnight(int zone, int secondOfDay, long left)
    {
        Assert.Equal(long.MaxValue, NewDays.UpdateRemainTime());
        LogIn(Midnight + secondOfDay, zone);
        Assert.Equal(left, NewDays.UpdateRemainTime());
    }

    [Fact]
    public void Each_midnight_is_announced_once_and_on_time()
    {
        List<long> announced = [];
        EventCenter.AddListener(EventNames.NewDays, _ => announced.Add(UserData.ServerTime - Midnight));
        LogIn(Midnight - 130);
        for (int day = 0; day < 3; day++)
        {
            for (int frame = 0; frame < 140 * Time.FrameRate; frame++)
            {
                World.Step();
                NewDays.CheckRollover();
            }
            SteppedClock.Advance(Day - 140);
        }
        Assert.Equal([2, Day + 2, 2 * Day + 2], announced); // by the server's clock, which may be a second behind
    }

    [Fact]
    public void A_clock_that_leaps_by_years_brings_one_new_day_and_then_the_next_midnight()
    {
        int announced = 0;
        EventCenter.AddListener(EventNames.NewDays, _ => announced++);
        LogIn(Midnight + 100);
        SteppedClock.Advance(4000L * Day);
        for (int frame = 0; frame < 200; frame++)
        {
            World.Step();
            NewDays.CheckRollover();
        }

        Assert.Equal(1, announced);
        Assert.InRange(NewDays.UpdateRemainTime(), Day - 110, Day - 100);
    }

    [Fact]
    public void A_new_login_takes_the_time_anew_and_a_second_parse_does_not()
    {
        LogIn(Midnight + 100);
        SteppedClock.Advance(50);
        LogIn(Midnight + 5000);
        Assert.Equal((Midnight + 150, Day - 150), (UserData.ServerTime, NewDays.UpdateRemainTime()));

        Global.Reset();
        LogIn(Midnight + 5000);
        SteppedClock.Advance(10);
        Assert.Equal((Midnight + 5010, Day - 5010), (UserData.ServerTime, NewDays.UpdateRemainTime()));
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(99, 0)]
    [InlineData(101, 1)]
    [InlineData(101 + Day, 2)]
    public void Days_ago_are_counted_in_midnights(int secondsAgo, int days)
    {
        LogIn(Midnight + 100);
        Assert.Equal(days, NewDays.GetDaysBeforeNow(secondsAgo));
        Assert.Equal(days == 0, NewDays.IsTodayForTimestamp(NewDays.LocalTimeStamp - secondsAgo));
    }

    [Fact]
    public void What_was_noted_while_the_clock_was_a_month_ahead_is_not_of_today_for_a_month()
    {
        LogIn(Midnight + 100);
        Assert.True(NewDays.IsTodayForTimestamp(NewDays.LocalTimeStamp + 5));
        Assert.False(NewDays.IsTodayForTimestamp(NewDays.LocalTimeStamp + 30 * Day));
    }

    [Fact]
    public void Dates_are_the_servers_and_nonsense_gives_the_epoch()
    {
        LogIn(Midnight - 2 * Hour, zone: 8);
        Assert.Equal("20260101 06", Utils.GetDate("yyyyMMdd HH"));
        Assert.Equal(Midnight - 2 * Hour, Utils.GetConfigTimeStamp(new DateTime(2026, 1, 1, 6, 0, 0)));
        Assert.Equal("1970-01-01", Utils.FormatServerDate(Midnight * 1000));
        Assert.Equal("1970-01-01", Utils.FormatServerDate(long.MaxValue));
        Assert.Single(TakeErrors());
    }

    [Fact]
    public void Daily_counts_belong_to_one_player_and_one_server_day()
    {
        static DailyCountRecord Load()
        {
            var record = new DailyCountRecord();
            record.InitRecord(UserPrefsKeys.ShareToggleExposureCount);
            return record;
        }

        LogIn(Midnight + Day - 10);
        UserPrefs.SetString(UserPrefsKeys.ShareToggleExposureCount, "20260101:3_1|broken|4_x|5_1");
        DailyCountRecord kept = Load();
        kept.RefreshRecord("3", 1);
        Assert.Equal("20260101:3_2|5_1", Prefs.GetString("ShareToggleExposureCount12345"));

        Global.userData.uid = 678;
        Assert.Equal(0, Load().GetRecordCount("3"));
        Global.userData.uid = 12345;
        Assert.Equal(2, Load().GetRecordCount("3"));
        SteppedClock.Advance(10);
        Assert.Equal((0, 0), (Load().GetRecordCount("3"), kept.GetRecordCount("3")));
    }

    [Fact]
    public void Requests_after_midnight_are_the_new_days()
    {
        LogIn(Midnight - 10);
        var asked = new FriendAddRecord();
        asked.Load();
        asked.Add([7]);
        Assert.True(asked.Contains(7));
        SteppedClock.Advance(20);
        Assert.False(asked.Contains(7));
        asked.Add([8]);

        var nextLogins = new FriendAddRecord();
        nextLogins.Load();
        Assert.Equal((false, true), (nextLogins.Contains(7), nextLogins.Contains(8)));
    }

    [Fact]
    public void A_daily_flag_is_fresh_once_and_keeps_its_date_until_the_login_ends()
    {
        LogIn(Midnight - 10);
        DailyFlag.Instance.Init();
        SteppedClock.Advance(20);
        Assert.True(DailyFlag.Instance.TryFresh(DailyFlag.Invite));
        Assert.False(DailyFlag.Instance.TryFresh(DailyFlag.Invite));

        LoginEnd.Raise();
        Assert.False(DailyFlag.Instance.IsFresh(DailyFlag.SuperGiftBag));
    }

    [Fact]
    public void Timers_call_one_callback_a_frame_and_one_may_ask_again()
    {
        var node = new Node("Timer");
        List<string> calls = [];
        void Again()
        {
            calls.Add("again");
            GameTimeCallback.AddEvent(node, Again, 1);
        }

        GameTimeCallback.AddEvent(node, () => calls.Add("never"), 0);
        GameTimeCallback.AddEvent(node, Again, 0.1);
        GameTimeCallback.AddEvent(node, Again, 1);
        GameTimeCallback.AddEvent(node, () => calls.Add("later of equals"), 1);
        StepUntil(() => calls.Count > 0);
        Assert.Equal(["later of equals"], calls);

        World.StepSeconds(1.5);
        node.Restart();
        World.StepSeconds(5);
        Assert.Equal(["later of equals", "again", "again"], calls);
    }

    private static void LogIn(long serverTime, int zone = 0)
    {
        Global.userData.Parse(new JsonObject { ["_t"] = serverTime + 0.9, ["uid"] = 12345, ["dailyFirstIn"] = 1 });
        Config.TimeZone = zone;
        NewDays.init();
    }
}
