using System.Text.Json.Nodes;
using Tidewarden.Play;
using Tidewarden.Server;

namespace Tidewarden.UnitTests;

public sealed class HornTests : SignedInTest
{
    private static Text? Line => NodeSearch.Find("Horn/Line")?.Get<Text>();

    [Fact]
    public void Lines_scroll_three_times_each_one_after_the_other_and_then_the_bar_goes()
    {
        SignIn();
        Horn.Show("first");
        Horn.Show("second");
        Play.ExpectText("Horn", "first");
        double start = Clock.Uptime, pass = (Line!.PreferredWidth + 2 * Line.Node.Parent!.Rect!.Width) / 120;
        Play.ExpectText("Horn", "second", 60);
        Assert.Equal(3 * pass, Clock.Uptime - start, 0.2);
        Assert.True(Horn.Visible);
        Play.ExpectNo("Horn", 60);
        Assert.False(Horn.Visible);
    }

    [Fact]
    public void A_tap_opens_the_chat_before_which_the_bar_goes_with_its_queue()
    {
        SignIn();
        Horn.Show("first");
        Horn.Show("lost");
        Play.Seconds(1.5).Click("Horn").ExpectWindow(WinID.ChatCenter).ExpectNo("Horn", 1.2).Close(WinID.ChatCenter).Seconds(2).ExpectNo("Horn", 0);

        Horn.Show("");
        Play.Seconds(1.2).ExpectNo("Horn", 0).LogOut();
        SignIn();
        Horn.Show("again");
        Play.Until(() => Horn.Visible, () => "the bar has not come back");
    }

    [Theory]
    [InlineData(true, "has set foot on")]
    [InlineData(false, "has just won 1,500,000 coins")]
    public void What_others_achieve_is_told_but_not_all_the_time(bool isIsland, string news)
    {
        SignIn();
        Game game = Play.Server.Game;

        string Achieve(int place)
        {
            return game.Transact(() =>
            {
                Player person = game.Players.Get(game.Players.Cards.Where(card => card.IsMadeUp).ElementAt(place).Uid);
                game.Get<Islands>().Place(person, 8, 5, 5, 5, 5, 5);
                if (isIsland) game.Get<Islands>().TryMoveOn(person);
                else game.Raise(new Spun(person, Jackpots.Kind, 3, new JsonObject { ["subRewardType"] = "money", ["rewardVal"] = 500_000L }));
                return person.Name;
            });
        }

        string first = Achieve(0), second = Achieve(1);
        Play.ExpectText("Horn", $"{first}</color> {news}");
        Play.Seconds(60);
        Assert.NotEqual(first, second);
        Play.ExpectNo("Horn", 0);
    }

    // The session begins at noon, which is minute 720.
    [Theory]
    [InlineData(719, 721, "1, 1", true)]
    [InlineData(720, 800, "1, 1", false)]
    [InlineData(600, 720, "1, 1", false)]
    [InlineData(600, 800, "2, 5", false)]
    [InlineData(600, 800, "1", false)]
    public void Tips_keep_to_their_hours_and_islands(int from, int until, string islands, bool shows)
    {
        SignIn();
        StartTips(from, until, islands);
        Play.Seconds(8).ExpectNo("Horn", 0).Seconds(4);
        Assert.Equal(shows ? Language.GetText("Horn.Guide0") : null, Line?.Value);
    }

    [Fact]
    public void Tips_go_on_from_the_one_shown_last_end_with_the_tenth_and_begin_anew_the_next_day()
    {
        SignIn();
        string today = Utils.GetDate("yyyyMMdd");
        UserPrefs.SetString("hornGuide", today + "/8");
        StartTips(0, 1440, "1, 1");
        Play.Seconds(12).ExpectText("Horn", Language.GetText("Horn.Guide8"), 0).Seconds(50);
        Assert.Equal(today + "/9", UserPrefs.GetString("hornGuide"));

        UserPrefs.SetString("hornGuide", "20200101/9");
        EventCenter.Invoke(EventNames.NewDays);
        Play.Seconds(12);
        Assert.Equal(today + "/0", UserPrefs.GetString("hornGuide"));
    }

    [Theory]
    [InlineData("Close", 3)]
    [InlineData("Confirm", 1)]
    public void The_loudspeaker_tip_shows_three_times_or_until_it_is_confirmed(string button, int times)
    {
        SignIn();
        int shown = 0;
        for (int opening = 0; opening < 4; opening++)
        {
            Play.SpeakerTip();
            if (NodeSearch.Find("UI_SpeakerTip") is null) continue;
            shown++;
            Play.Click("UI_SpeakerTip/" + button).ExpectNo("UI_SpeakerTip");
        }
        Assert.Equal(times, shown);
    }

    private static void StartTips(int from, int until, string islands) =>
        HornGuide.PlayHornGuide(Json($"{{'time':20, 'startend':{{'startime':{from}, 'endtime':{until}}}, 'planet':[{islands}]}}"));
}
