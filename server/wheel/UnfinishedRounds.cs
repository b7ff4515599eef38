namespace Tidewarden.Server;

/// <summary>
/// Gives a login the target of the round that the player left unfinished, so that the client can go back into it. The owner of a
/// sector that keeps its own target writes that instead.
/// </summary>
internal sealed class UnfinishedRounds : Feature, ILoginPart
{
    public void AddToLogin(SignIn signIn, JsonObject reply)
    {
        Player player = signIn.Player;

        // No request can end the round of a sector without an owner, so it would come back for ever.
        if (player.Round is { WasOffered: true } old && Get<Spins>().OwnerOf(old.Kind) is null) player.Round = null;
        reply["status"] = player.Round?.Kind ?? "";
        reply["multiple"] = player.Round?.Multiple ?? 1;
        if (player.Round is not { Kind: var kind } round) return;

        player.Round = round with { WasOffered = true };
        if (Get<Spins>().OwnerOf(kind) is null && Neighbours(player, 1) is [var target]) reply[kind + "Target"] = target;
    }

    // Not by chance: signing in again must not draw a better target.
    private JsonObject[] Neighbours(Player player, int count) =>
    [
        .. Players.Cards.Where(card => card.Uid != player.Uid).OrderBy(card => Math.Abs(card.IslandId - player.Island.Id)).ThenBy(card => card.Uid)
            .Take(count).Select(card => Get<Islands>().DescribeWithOwner(Players.Get(card.Uid))),
    ];
}
