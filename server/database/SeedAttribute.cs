namespace Tidewarden.Server;

/// <summary>
/// Makes a method of a <see cref="Feature"/> run once for a data folder, be it new or old, when the made-up players are there. One that
/// takes a <see cref="Player"/> runs once for every player instead: for those who exist, and for each who comes later.
/// It may take a <see cref="Dice"/>, which falls alike in every world.
/// </summary>
/// <param name="name">Saved as done. Under a new name the method runs again.</param>
[AttributeUsage(AttributeTargets.Method)]
internal sealed class SeedAttribute(string name) : Attribute
{
    public string Name => name;

    /// <summary>The seed that this one builds on; empty for one that builds on none.</summary>
    public string After { get; init; } = MadeUpPeople.SeedName;
}
