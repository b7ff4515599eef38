using System.Reflection;

namespace Tidewarden.Server;

/// <summary>Runs the methods marked <see cref="SeedAttribute"/> that a data folder has not had yet.</summary>
internal sealed class Seeds : Feature
{
    private SortedSet<string> Done => Shared.Get<SeedState>().Done;

    public void SowMissing()
    {
        foreach (Seed seed in Game.Catalogue.Seeds.Where(seed => !Done.Contains(seed.Name)))
        {
            if (seed.IsForPlayers) ForEachPlayerOnce(seed.Name, player => seed.Sow(Game, player));
            else seed.Sow(Game, null);
            Done.Add(seed.Name);

            // The next one finds the players' cards up to date.
            Game.Save();
        }
    }

    /// <summary>For a seed whose name comes from a table.</summary>
    public void ForEachPlayerOnce(string name, Action<Player> sow)
    {
        if (!Done.Add(name)) return;
        foreach (int uid in Players.Cards.Select(card => card.Uid).ToArray()) sow(Players.Get(uid));
    }

    /// <summary>Makes a player who was just created known to all features.</summary>
    public void Welcome(Player player)
    {
        Raise(new PlayerCreated(player));

        // A seed that is still to come will find the player by itself.
        foreach (Seed seed in Game.Catalogue.Seeds.Where(seed => seed.IsForPlayers && Done.Contains(seed.Name)))
            seed.Sow(Game, player);
    }

    [Saved("seeds")]
    private sealed class SeedState
    {
        public SortedSet<string> Done { get; } = [];
    }
}

/// <summary>A method marked <see cref="SeedAttribute"/>.</summary>
internal sealed class Seed(MethodInfo method, SeedAttribute mark)
{
    private readonly Type[] _parameters = [.. method.GetParameters().Select(parameter => parameter.ParameterType)];

    public string Name => mark.Name;

    public bool IsForPlayers => _parameters.Contains(typeof(Player));

    private string After => mark.After;

    /// <summary>Each after the one that it builds on.</summary>
    public static Seed[] InOrder(Dictionary<string, Seed> seeds)
    {
        List<Seed> ordered = [.. seeds.Values.Where(seed => seed.After == "")];
        for (int i = 0; i < ordered.Count; i++)
            ordered.AddRange(seeds.Values.Where(seed => seed.After == ordered[i].Name));
        return seeds.Values.Except(ordered).FirstOrDefault() is { } lost
            ? throw new InvalidOperationException($"The seed \"{lost.Name}\" waits for \"{lost.After}\", which never comes.")
            : [.. ordered];
    }

    public void Sow(Game game, Player? player)
    {
        Dice dice = Dice.For($"{Name} {player?.Uid}");
        object?[] arguments = Array.ConvertAll(_parameters, type => type == typeof(Dice) ? dice : (object?)player);
        method.Invoke(game.Get(method.DeclaringType!), BindingFlags.DoNotWrapExceptions, null, arguments, null);
    }
}
