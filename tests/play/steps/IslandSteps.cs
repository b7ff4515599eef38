using Tidewarden.Client;

namespace Tidewarden.Play;

/// <summary>The camera's views and the player's island.</summary>
public static class IslandSteps
{
    private static GameCamera Rig => Global.Camera ?? throw new PlayFailure("there is no main scene yet");

    [Step("view", "asks the camera for a view (Build, Main, AttackPrepare ...) and does not wait for it")]
    public static PlaySession View(this PlaySession play, string status)
    {
        CoroutineProxy.Start(Rig.Play(Enum.Parse<CameraStatus>(status)));
        return play;
    }

    [Step("expect-view", "the camera has come to rest in this view")]
    public static PlaySession ExpectView(this PlaySession play, string status, double limit = PlaySession.DefaultLimit) => play.Until(
        () => Rig.Status.ToString() == status && !Rig.IsPlaying && !UINavigationPage.IsMoving,
        () => $"the view is {Rig.Status}{(Rig.IsPlaying ? " and changing" : "")}, not {status}", limit);

    [Step("shake", "shakes the camera of the present view for so many seconds, and does not wait for it")]
    private static void Shake(PlaySession play, float seconds) => CoroutineProxy.Start(Rig.Shake(seconds));

    [Step("expect-island", "the player's island N is in the scene; each of five slots is a level, 4d for a damaged one, r for a ruin or 0")]
    public static PlaySession ExpectIsland(this PlaySession play, int id, string slots) =>
        play.Until(() => OwnIsland() == $"{id} {slots}", () => $"the scene has island {OwnIsland()}, not {id} {slots}");

    [Step("tide", "the player's island begins to go down or up")]
    public static PlaySession Tide(this PlaySession play, string way)
    {
        Island island = Global.selfIsland ?? throw new PlayFailure("there is no island yet");
        island.HideEffectActive = way == "down";
        CoroutineProxy.Start(way == "down" ? island.Hide(true) : island.Show(true));
        return play;
    }

    public static string OwnIsland() => Global.selfIsland is { Data: { } data } island && island.Node.Find(Island.LandName) is not null
        ? $"{data.islandId} {string.Join(',', Enumerable.Range(0, Island.BuildingCount).Select(slot => Shown(island.GetBuilding(slot))))}"
        : "none";

    private static string Shown(Node? building) => building?.Name.Split('_') switch
    {
        null => "0",
        [_, var level, "0"] => level,
        [_, var level and not "0", "1"] => level + "d",
        _ => "r",
    };
}
