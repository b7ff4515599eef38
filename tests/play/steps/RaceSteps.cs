using Tidewarden.Client;

namespace Tidewarden.Play;

internal static class RaceSteps
{
    [Step("enter-race", "enters the race, and waits until it shows")]
    public static PlaySession EnterRace(this PlaySession play, double limit = 60)
    {
        Routine entry = UnionCompetitionModule.Instance.Enter();
        return play.Until(() => entry.IsDone, () => "the entry goes on", limit);
    }
}
