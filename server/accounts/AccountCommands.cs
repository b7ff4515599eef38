namespace Tidewarden.Server;

/// <summary>Control commands for whoever keeps a family's server.</summary>
internal sealed class AccountCommands : Feature
{
    [Command("players", "lists all who are not made up: number, name, island, and how many days ago they last signed in")]
    public string List() => string.Join('\n', Players.Cards.Where(card => !card.IsMadeUp).Select(card =>
        $"{card.Uid} {card.Name}, island {card.IslandId}, {(Clock.Now - card.SignedInAt) / ServerClock.SecondsADay} days ago"));

    /// <summary>The accounts trade islands, so a wrong number costs nobody theirs.</summary>
    [Command("reunite", "whoever has begun a new island, as on a new computer, gets back to the old one; the numbers are those of the two islands")]
    public string Reunite(int old, int @new)
    {
        Player oldIsland = Owned(old), newIsland = Owned(@new);
        if (old == @new) throw new ControlException("Both numbers are the same. \"players\" lists the others.");

        // Else a call that is repeated to make sure would undo the first.
        if (Get<Sessions>().SecretOf(@new) is null)
            throw new ControlException($"{Named(newIsland)} was exchanged already. Have its player sign in, and see where that leads.");

        const int Nobody = 0; // no island may have two accounts of a type, not even for a moment
        foreach ((int from, int to) in ((int, int)[])[(old, Nobody), (@new, old), (Nobody, @new)])
            Game.Database.Run("UPDATE accounts SET uid = $2 WHERE uid = $1", from, to);
        Get<Sessions>().End(old);
        Get<Sessions>().End(@new);
        return $"Whoever played on {Named(newIsland)} gets to {Named(oldIsland)} at the next sign-in, and the other way round.";
    }

    private static string Named(Player player) => $"{player.Uid} ({player.Name}, island {player.Island.Id})";

    private Player Owned(int uid) => Players.Find(uid) is { IsMadeUp: false } player
        ? player
        : throw new ControlException($"{uid} is no player's number. \"players\" lists them.");
}
