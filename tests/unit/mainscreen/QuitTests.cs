using Tidewarden.Play;

namespace Tidewarden.UnitTests;

public sealed class QuitTests : MainScreenTest
{
    [Theory]
    [InlineData(1, 1, QuitSource.AndroidBackBtn, WinID.UIConfirmOption)]
    [InlineData(2, 3, QuitSource.Setting, WinID.UIConfirmOption)]
    [InlineData(3, 3, QuitSource.Setting, WinID.UIQuit)]
    [InlineData(1, 0, QuitSource.AndroidBackBtn, WinID.UIQuit)]
    public void Only_a_newcomer_who_could_build_is_reminded_of_it(int island, int buildable, QuitSource source, WinID shown)
    {
        AskToLeave(source, island, buildable);
        Play.ExpectWindow(shown);
    }

    [Fact]
    public void A_reminded_player_goes_to_build()
    {
        AskToLeave(QuitSource.AndroidBackBtn);
        Play.Click("UIConfirmOption/LeftBtn").ExpectView("Build").ExpectPage("Build");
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

    private void AskToLeave(QuitSource source, int island = 1, int buildable = 1)
    {
        SignIn();
        (Global.islandData.islandId, BuildMgr.Instance.CanBuildNum) = (island, buildable);
        GameGeneralMiniLogicMgr.Instance.ShowQuitPanel(source);
    }
}
