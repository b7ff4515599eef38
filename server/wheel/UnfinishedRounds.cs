namespace Tidewarden.Server;

/// <summary>Tells a login of the round that the player left unfinished. The owner of its sector adds the target.</summary>
internal sealed class UnfinishedRounds : Feature, ILoginPart
{
    public void AddToLogin(SignIn signIn, JsonObject reply)
    {
        reply["status"] = signIn.Player.Round?.Kind ?? "";
        reply["multiple"] = signIn.Player.Round?.Multiple ?? 1;
    }
}
