using Tidewarden.Server;

namespace Tidewarden.UnitTests;

/// <summary>Twelve unions of made-up players. Real players are in the first, unless they are put elsewhere.</summary>
internal sealed class TestUnions : IRaceUnions
{
    public const int Own = 1;

    private readonly Game _game;

    public TestUnions(GameServer server)
    {
        _game = server.Game;
        _game.Get<Races>().Unions = this;
    }

    /// <summary>The made-up members of the first. All others have five.</summary>
    public int OwnMates { get; set; } = 9;

    public Dictionary<int, int> Elsewhere { get; } = [];

    public IEnumerable<RaceUnion> Unions()
    {
        IEnumerable<PlayerCard> present = _game.Players.Cards.Where(card => card.IsMadeUp && !card.IsAway(_game.Clock.Now));
        int[] people = [.. present.Select(card => card.Uid).Order()];
        return Enumerable.Range(Own, 12)
            .Select(id => new RaceUnion(id, $"Union {id}", id == Own ? people[..OwnMates] : people[(5 * id)..(5 * id + 5)]));
    }

    public int UnionOf(Player player) => player.IsMadeUp
        ? Unions().First(union => union.Members.Contains(player.Uid)).Id
        : Elsewhere.GetValueOrDefault(player.Uid, Own);

    /// <summary>Nothing can be saved.</summary>
    public bool IsBroken { get; set; }

    /// <summary>Nothing can be saved of this player.</summary>
    public int BrokenFor { get; set; }

    public void AddContribution(Player player, long amount) =>
        (IsBroken || player.Uid == BrokenFor ? throw new IOException("The disk is full") : _game).Get<Rewards>().Add(player, "contribution", amount);
}
