namespace Tidewarden.Server;

/// <summary>Has the client say that the game has moved, whenever a player comes with a newer version than before.</summary>
internal sealed class MovingNotice : Feature, ILoginPart
{
    public void AddToLogin(SignIn signIn, JsonObject reply)
    {
        var state = signIn.Player.State<VersionState>();
        bool isNewer = Version.TryParse(signIn.Version, out Version? version) && (state.Newest is null || version > state.Newest);
        reply["gameSwitch"] = isNewer && state.Newest is not null ? 1 : 0;
        if (isNewer) state.Newest = version;
    }

    [Command("old-version", "the player has last played an old version, so the next login brings the moving notice")]
    public static void Age(Player player) => player.State<VersionState>().Newest = new Version(0, 0);

    [Saved("version")]
    private sealed class VersionState
    {
        public Version? Newest { get; set; }
    }
}
