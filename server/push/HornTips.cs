namespace Tidewarden.Server;

/// <summary>When the client shows its tips in the horn bar, and to whom.</summary>
internal sealed class HornTips : Feature, ILoginPart
{
    private const int SecondsApart = 300;
    private const int FromMinute = 7 * 60;
    private const int UntilMinute = 23 * 60;

    // On the first island the player has enough to take in; after the fifth the tips are known.
    private static readonly int[] IslandRange = [2, 5];

    public void AddToLogin(SignIn signIn, JsonObject reply) => reply["broad"] =
        Json.From(new { time = SecondsApart, startend = new { startime = FromMinute, endtime = UntilMinute }, planet = IslandRange });
}
