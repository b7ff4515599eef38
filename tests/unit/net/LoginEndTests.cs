using Tidewarden.Play;

namespace Tidewarden.UnitTests;

/// <summary>Nothing of a player reaches the next, and nothing that they did last is lost.</summary>
public sealed class LoginEndTests : SignedInTest
{
    /// <summary>Classes, and single fields, whose static state is the program's: what it has loaded, counts or knows of device and server.</summary>
    private static readonly string[] OfTheProgram =
    [
        "AndroidNative", "CorvaneWebSocketBase", "GameAssetRequest", "GameAssets", "HTTPFactory._frame", "Language", "LanguageController",
        "LoginRequest", "MailData",
        "MessageData", "NativeUtils", "NetUtils", "NewDays", "ObjectPool", "PlayingAudio", "Redactor", "RewardTotals", "SkinSystemMgr.s_shownIcons",
        "TimeTexts",
        "UIBadman", "VirtualListPools",
    ];

    private static UserCardData Card => Global.userData.userCardData;

    [Fact]
    public void After_a_logout_with_everything_open_the_program_keeps_no_more_than_after_a_short_visit()
    {
        SignIn();
        Play.LogOut().Seconds(3);
        Dictionary<string, string> before = StaticState.Read();

        Play.AllowError("ErrorCode"); // some windows ask for things that this player does not have
        SignIn("unlock all", "union-join chief Gull Watch");
        UIManager.Instance.CloseAllWinNotBottom();
        foreach (WinID id in WindowSteps.Closed())
            Play.Open(id, WindowSteps.SampleOf(id));
        Play.LogOut().Seconds(3);
        Assert.Equal([], StaticState.Read()
            .Where(now => before[now.Key] != now.Value && !OfTheProgram.Contains(now.Key.Split('.')[0]) && !OfTheProgram.Contains(now.Key))
            .Select(now => $"{now.Key}: {before[now.Key]}, now {now.Value}"));
    }

    [Fact]
    public void A_manager_that_somebody_still_used_after_the_logout_is_not_the_next_players()
    {
        SignIn();
        EventCenter.Invoke(EventNames.Logout);
        PayCumulationMgr payments = PayCumulationMgr.Instance;
        MapDataManager chart = MapDataManager.Instance;
        Play.Expect("LoginButtons/GuestButton").ChooseGuest().ExpectGame();
        Assert.NotSame(payments, PayCumulationMgr.Instance);
        Assert.NotSame(chart, MapDataManager.Instance);
    }

    [Fact]
    public void A_player_who_is_reunited_with_an_old_island_is_asked_to_sign_in_and_stands_on_it()
    {
        Play.SignInAccount("Wren");
        Server("island 3 1");
        string old = Server("get uid");
        Play.LogOut().SignIn();
        Server($"reunite {old} {Server("get uid")}");
        Play.Click("UISmallWin/LargeBtn").ChooseGuest().ExpectGame();
        Assert.Equal((old, 3), ($"{Global.userData.uid}", Global.islandData.islandId));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void What_a_window_sends_as_it_closes_is_sent_when_the_game_signs_in_anew_or_ends(bool ends)
    {
        SignIn("letter shields");
        Play.ExpectWaiting(0, 1).Click("Right/Menu").Click("UIMenu/news").Click("MailTabButton").Click("Mail/NotRead").ExpectWaiting(0, 0);
        Play.Open(WinID.UIUserInfoCard).Until(static () => Card.IsDataBack, static () => "the card has not come")
            .Click("Signature/Input").Type("Ahoy");
        Leave();
        Play.Seconds(3).ExpectWaiting(0, 0);
        UserCardMgr.Instance.InitSelfData();
        Play.Until(static () => Card.IsDataBack, static () => "the card has not come");
        Assert.Equal("Ahoy", Card.signature);

        void Leave()
        {
            if (ends) Play.StartClient().SignIn();
            else Play.Minimise(1800).ExpectEvent(EventNames.Logout).ExpectGame();
        }
    }

    [Fact]
    public void A_guide_that_a_logout_cuts_off_comes_again()
    {
        SignIn();
        Server($"guides-unseen {(int)GuideID.BetUnlockMultiple}");
        GuideMgr.Instance.InitGuideFinishData(0);
        Play.Guide(GuideID.BetUnlockMultiple).Frames(5);
        Assert.True(GuideMgr.Instance.IsForceGuideingById(GuideID.BetUnlockMultiple));
        Play.Minimise(1800).ExpectEvent(EventNames.Logout).ExpectGame();
        Assert.False(GuideMgr.Instance.IsGuideFinish(GuideID.BetUnlockMultiple));
    }
}
