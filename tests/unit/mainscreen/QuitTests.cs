using Tidewarden.Play;

namespace Tidewarden.UnitTests;

public sealed class QuitTests : MainScreenTest
{
    [Theory]
    [InlineData(1, true, QuitSource.AndroidBackBtn, WinID.UIConfirmOption)]
    [InlineData(2, true, QuitSource.Setting, WinID.UIConfirmOption)]
    [InlineData(3, true, QuitSource.Setting, WinID.UIQuit)]
    [InlineData(1, false, QuitSource.AndroidBackBtn, WinID.UIQuit)]
    public void Only_a_newcomer_who_could_build_is_reminded_of_it(int island, bool canBuild, QuitSource source, WinID shown)
    {
        AskToLeave(source, island, canBuild);
        Play.ExpectWindow(shown);
    }

    [Fact]
    public void A_reminded_player_goes_to_build()
    {
        AskToLeave(QuitSource.AndroidBackBtn);
        Play.Click("UIConfirmOption/LeftBtn").ExpectView("Build").ExpectPage("Build");
        Assert.False(Application.QuitRequested);
    }

    [Fact]
    public void Enter_takes_a_reminded_player_to_build_and_ends_no_game()
    {
        AskToLeave(QuitSource.AndroidBackBtn);
        Play.ExpectWindow(WinID.UIConfirmOption).Seconds(2).Key(Key.Enter).ExpectView("Build");
        Assert.False(Application.QuitRequested);
    }

    [Theory]
    [InlineData(QuitSource.AndroidBackBtn, true)]
    [InlineData(QuitSource.Setting, false)]
    public void Leaving_anyway_ends_the_game_after_the_back_key_and_signs_out_after_the_menu(QuitSource source, bool quits)
    {
        AskToLeave(source);
        Play.Click("UIConfirmOption/RightBtn").Frames(2);
        Assert.Equal((quits, quits ? 0 : 1), (Application.QuitRequested, Raised(EventNames.Logout)));
    }

    private void AskToLeave(QuitSource source, int island = 1, bool canBuild = true)
    {
        SignIn($"island {island}", $"set money {(canBuild ? 100_000 : 0)}");
        GameGeneralMiniLogicMgr.Instance.ShowQuitPanel(source);
    }
}
