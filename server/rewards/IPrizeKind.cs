namespace Tidewarden.Server;

/// <summary>A feature that owns a reward which is more than a count: a pet, a card, a box.</summary>
internal interface IPrizeKind
{
    string PrizeKey { get; }

    /// <summary>The entries as which a prize is given, if each piece is shown by itself.</summary>
    IEnumerable<Prize> Split(Prize prize) => [prize];

    /// <summary>Returns the entry to show. Its <see cref="Prize.Inner"/> entries are then granted in their turn.</summary>
    Prize Give(Player player, Prize prize);

    /// <summary>The total for the reply, where the feature keeps the count itself. That of a counted property gets there anyway.</summary>
    long? TotalOf(Player player) => null;
}
