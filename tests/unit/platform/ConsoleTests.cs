using Tidewarden.Play;

namespace Tidewarden.UnitTests;

public sealed class ConsoleTests : SignedInTest
{
    [Fact]
    public void Each_command_has_its_effect()
    {
        SignIn();
        string[] Chat() => [.. MyChatMgr.Instance.GetRoomMsgs(MyChatMgr.RoomType.Global).Select(message => message.msg)];
        bool Shows(string tool) => NodeSearch.Find(tool) is not null;
        List<string> log = [];
        void Note(LogLevel level, string line) => log.Add(line);
        (string Command, Func<bool> Effect)[] commands =
        [
            ("@fps", () => Shows("FPSDisplay") && Prefs.GetInt("Debug.FPS") == 1),
            ("@FPS", () => !Shows("FPSDisplay") && Prefs.GetInt("Debug.FPS", 9) == 0),
            ("@Lang", () => Shows("LanguageSelector")),
            ("@LANG", () => !Shows("LanguageSelector")),
            ("@logwin", () => Shows("LogViewer") && Debug.enabled && Prefs.GetInt("Debug.Logger") == 1),
            ("@testad", () => log.Exists(line => line.Contains("ShowTestUI"))),
            ("@jsonpp please", () => !RequestLog.IsPretty),
            ("@st ON", () => Log.WithStackTraces),
            ("@st off", () => !Log.WithStackTraces),
            ("@nolog", () => Shows("LogViewer") && !Debug.enabled && Prefs.GetInt("Debug.Logger") == 0),
            ("@LOGWIN", () => NodeSearch.Matches("LogViewer").Count() == 1 && Debug.enabled),
            ("@chat many", () => Chat() is []),
            ("@chat 2", () => Chat() is ["Test msg:0", "Test msg:1"]),
            ("@newday", () => Raised(EventNames.NewDays) == 1),
            ("@__ios_appstore_verify__", () => Global.IsAppVerify),
            ("@__IOS_APPSTORE_VERIFY__", () => !Global.IsAppVerify),
            ("@COUNTRY TH", () => Global.userData.Country == "th" && Prefs.GetString("CommandTestCountry") == "th"),
            ("@country", () => Global.userData.Country == "th" && !Prefs.HasKey("CommandTestCountry")),
        ];
        Log.Written += Note;
        string[] failed =
            [.. commands.Where(row => !GameDebuger.ExcuteCommand(row.Command) || Play.Frames(3) is null || !row.Effect()).Select(row => row.Command)];
        Log.Written -= Note;

        Assert.Empty(failed);
        Assert.DoesNotContain(["@CGI", "@CHAT", "@ST", "@FPS now", " @FPS", "fps", ""], GameDebuger.ExcuteCommand);
    }

    [Fact]
    public void Tools_that_were_asked_for_come_back_at_the_next_start()
    {
        Play.StartClient().Expect("LoginButtons/GuestButton").ConsoleCommand("@FPS").ConsoleCommand("@LOGWIN").ConsoleCommand("@LANG");
        Play.Click("LanguageSelector/Close").StartClient().Expect("LoginButtons/GuestButton");
        Play.Expect("FPSDisplay", 0).Expect("LogViewer", 0).ExpectNo("LanguageSelector", 0).ConsoleCommand("@LANG").Expect("LanguageSelector", 0);
    }

    [Theory]
    [InlineData("--dev", "TW-Inner testenv more", "SERVER/tw-inner/testenv")]
    [InlineData("--dev", "custom http://localhost:9/x", "http://localhost:9/x")]
    [InlineData("--dev", "custom evil.example", "")]
    [InlineData("--dev", "custom http://localhost:9@evil.example", "")]
    [InlineData("--phone android", "custom http://localhost:9", "")]
    [InlineData("--phone android", "bhrelease", "SERVER")]
    [InlineData("--phone android", "tw-x.evil.example/", "")]
    [InlineData("--phone android", "tw-x @evil.example", "")]
    [InlineData("--phone android", "-test", "")]
    [InlineData("--phone android", "reset", "")]
    public void A_host_is_stored_and_ends_the_program_unless_it_is_none_or_foreign(string start, string argument, string host)
    {
        Play.StartWith(start).Expect("LoginButtons/GuestButton").ConsoleCommand("@cgi " + argument).Seconds(0.6);
        Assert.Equal((host.Replace("SERVER", Play.Server.Address.TrimEnd('/')), host != ""),
            (Prefs.GetString("Debug.Cgi"), Application.QuitRequested));
    }

    [Fact]
    public void An_environment_can_be_played_in_and_left_again()
    {
        Play.StartWith("--dev").Click("Tester/Button").Click("Environments/Test").ExpectText("HostLabel", "tw-inner/testenv").ExpectQuit();
        Play.StartWith("--dev").SignIn().ExpectText("HostLabel", "tw-inner/testenv", 0).ConsoleCommand("@cgi tw-inner testenv").Seconds(1);
        Assert.False(Application.QuitRequested);
        Play.ConsoleCommand("@cgi reset").ExpectQuit();
        Assert.False(Prefs.HasKey("Debug.Cgi"));
    }

    [Fact]
    public void The_island_tests_switch_the_time_out_and_raise_no_building_past_its_top()
    {
        SignIn("island 1 5 4 2 0 0");
        GameDebuger.Instance!.InstGameobject("IslandTests", setParent: true);
        Play.Click("Button 1").Click("Button 2").Click("Button 2").Click("Test4").Click("Test8").Click("Test2")
            .Click("IslandTests/Update").Seconds(3);
        Assert.Equal(1, Raised(EventNames.Build));

        Play.Click("Test6");
        Assert.InRange(Config.DefaultTimeout, 0, 0.1f);
        Play.Click("Test6");
        Assert.Equal(10f, Config.DefaultTimeout);
    }

    [Fact]
    public void The_island_tool_keeps_its_island_for_an_id_that_is_none_and_its_levels_within_bounds()
    {
        Play.StartWith("--dev").Click("Tester/Button").Click("Tools/IslandTool").Expect("Stage/Island/1_5_0");
        Find<InputField>("Id")!.Value = "999";
        Find<InputField>("Building2/Level")!.Value = "word";
        Play.Click("Building1/More").Click("Building2/Less").Expect("Stage/Island/2_1_0").Expect("Stage/Island/1_5_0");
        Assert.Equal(1, Find<IslandOprToolIslandLoader>("IslandTool/Stage")!.IslandId);
        Assert.Single(NodeSearch.Matches("Stage/Island/Land"));
    }
}
