using Tidewarden.Client;

namespace Tidewarden.Play;

/// <summary>Getting into the game and out of it.</summary>
public static class LoginSteps
{
    private static int _brokenStage;

    static LoginSteps() => World.Resetting += () => _brokenStage = 0;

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
        play.Until(static () => Global.gameStatus == GameStatus.Playing,
            () => $"the game has not started: {string.Join(", ", ExpectSteps.TextsAt("Login"))}", limit);
        return play.ExpectNo("LoginFarewell").Until(static () => GameStateMgr.Instance.InputEnabled.Value,
            static () => $"input is held by {GameStateMgr.Instance.InputEnabled.GetChangedChannels()}");
    }

    [Step("log-out", "logs out as the quit window does, and waits for the login buttons")]
    public static PlaySession LogOut(this PlaySession play)
    {
        EventCenter.Invoke(EventNames.Logout);
        return play.Expect("LoginButtons/GuestButton");
    }

    [Step("expect-player", "the player of this name is signed in, as a guest or with an account")]
    private static void ExpectPlayer(PlaySession play, string kind, string rest)
    {
        string found = $"{(Global.IsGuest ? "guest" : "account")} {Global.userData.Nick}";
        play.Until(() => found.StartsWith($"{kind} {rest}", StringComparison.Ordinal), () => $"it is the {found}", 0);
    }

    [Step("expect-money", "the client knows of so many coins")]
    private static void ExpectMoney(PlaySession play, long coins) =>
        play.Until(() => Global.userData.Money.RealValue == coins, () => $"it knows of {Global.userData.Money.RealValue}");

    [Step("expect-known-shields", "the client knows of so many shields")]
    private static void ExpectKnownShields(PlaySession play, int count) =>
        play.Until(() => Global.islandData.shield == count, () => $"it knows of {Global.islandData.shield}", 0);

    [Step("offer-version", "before the start: the server names the newest version, and the oldest that may play")]
    private static void OfferVersion(PlaySession play, string newest, string oldest) =>
        play.ServerOptions = play.ServerOptions with { NewestVersion = newest, OldestVersion = oldest };

    [Step("break-stage", "a feature throws once in stage 3 or 5 of the login")]
    private static void BreakStage(PlaySession play, int stage)
    {
        play.AllowError("A broken stage");
        _brokenStage = stage;
    }

    [OnLogin(LoginStep.UIMain)]
    private static void InStage3() => ThrowIn(3);

    [OnLogin(LoginStep.UIBuild)]
    private static void InStage5() => ThrowIn(5);

    private static void ThrowIn(int stage)
    {
        if (stage != _brokenStage) return;
        _brokenStage = 0;
        throw new InvalidOperationException("A broken stage");
    }

    internal static PlaySession StartIfNeeded(this PlaySession play) => Scenes.Current < 0 ? play.StartClient() : play;
}
