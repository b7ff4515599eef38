using Tidewarden.Client;

namespace Tidewarden.Play;

/// <summary>Getting into the game and out of it.</summary>
public static class LoginSteps
{
    [Step("sign-in", "starts the program if need be, plays as a guest, and waits until the main screen takes input")]
    public static PlaySession SignIn(this PlaySession play) => play.StartIfNeeded().ChooseGuest().ExpectGame();

    [Step("sign-in-account", "like sign-in, with the account of this name")]
    public static PlaySession SignInAccount(this PlaySession play, string rest) =>
        play.StartIfNeeded().Click("LoginButtons/FacebookButton").ChooseAccount(rest).ExpectGame();

    [Step("choose-guest", "presses Guest on the login page, and again in the dialog that asks once more")]
    public static PlaySession ChooseGuest(this PlaySession play) => play.Click("LoginButtons/GuestButton").Click("Container/GuestButton");

    [Step("choose-account", "types a name into the account dialog and goes on")]
    public static PlaySession ChooseAccount(this PlaySession play, string rest) =>
        play.Click("AccountDialog/NameField").Type(rest).Click("AccountDialog/Continue");

    [Step("expect-game", "the login page has gone and the main screen takes input")]
    public static PlaySession ExpectGame(this PlaySession play, double limit = 30)
    {
        play.Until(static () => Global.gameStatus == GameStatus.Playing, () => $"the game has not started: {string.Join(", ", ExpectSteps.TextsAt("Login"))}", limit);
        return play.ExpectNo("LoginFarewell").Until(static () => GameStateMgr.Instance.InputEnabled.Value,
            static () => $"input is held by {GameStateMgr.Instance.InputEnabled.GetChangedChannels()}");
    }

    [Step("log-out", "logs out as the quit window does, and waits for the login buttons")]
    public static PlaySession LogOut(this PlaySession play)
    {
        EventCenter.Invoke(EventNames.Logout);
        return play.Expect("LoginButtons/GuestButton");
    }

    private static PlaySession StartIfNeeded(this PlaySession play) => Scenes.Current < 0 ? play.StartClient() : play;
}
