using Tidewarden.Play;

namespace Tidewarden.UnitTests;

/// <summary>To the player a window is closed with the press on its X, however long it still slides or fades.</summary>
public sealed class LeavingWindowTests : SignedInTest
{
    private const string CardsTab = "NavGuardCard", Rules = "UIGuardCardMain/Rule";

    [Theory]
    [InlineData(WinID.UIMessageCenter)]
    [InlineData(WinID.LeaderboardPanel)]
    [InlineData(WinID.UIBadMan)]
    public void A_tab_that_is_pressed_while_a_window_leaves_opens_its_page(WinID window)
    {
        SignIn("unlock all", "guides-seen all");
        Press(CrossOf(window)).Seconds(0.2);
        Press(NodeSearch.Find(CardsTab)!.ScreenCenter).ExpectPage("GuardCard");
    }

    /// <summary>The X of this window lies over the edge of the page's button.</summary>
    [Fact]
    public void What_lies_under_a_leaving_window_hears_a_press_but_no_double_click_on_its_X()
    {
        SignIn("unlock all", "guides-seen all");
        Play.Click(CardsTab).ExpectPage("GuardCard").Seconds(1);
        Vector2 cross = CrossOf(WinID.UIBadMan);
        Press(cross).Seconds(0.15);
        Press(cross).Seconds(1.5).ExpectWindow(MainScreen, 0);
        Press(cross).ExpectWindow(WinID.UIGuardCardRule).Close(WinID.UIGuardCardRule).Seconds(1);

        Press(CrossOf(WinID.UIBadMan)).Seconds(0.2);
        Press(NodeSearch.Find(Rules)!.ScreenCenter).ExpectWindow(WinID.UIGuardCardRule);
    }

    private Vector2 CrossOf(WinID window)
    {
        Play.Open(window).Seconds(1);
        return UIManager.Instance.GetWinInstance(window)!.Node.GetBelow<CloseWindowButton>()!.Node.ScreenCenter;
    }

    private PlaySession Press(Vector2 place) => Play.ClickAt(place.X, place.Y);
}
