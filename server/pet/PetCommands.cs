namespace Tidewarden.Server;

/// <summary>The control commands that arrange pets. A pet is named as in the table Pets; a client learns of a change with its next list.</summary>
internal sealed class PetCommands : Feature
{
    private readonly Dictionary<int, int> _nextGuards = [];

    private PetRules Rules => Get<PetRules>();

    private Pets Pets => Get<Pets>();

    /// <summary>The guard that a command has asked for, which the victim now carries, rested. Null when none has.</summary>
    public int? TakeArranged(Shot shot)
    {
        if (!_nextGuards.Remove(shot.Attacker.Uid, out int guard) && !_nextGuards.Remove(shot.Victim.Uid, out guard)) return null;
        Pet pet = Pets.Adopt(shot.Victim, guard);
        pet.Mana = Rules.Of(pet).Mana;
        PetState state = Pets.Of(shot.Victim);
        if (!state.Carries(guard)) state.Sockets[Math.Max(0, Array.IndexOf(state.Sockets, PetState.Empty))] = guard;
        return guard;
    }

    [Command("pet", "gives a pet without a show: goldfish, eel, turtle, octopus, starfish, shark, or all")]
    public void Give(Player player, string name)
    {
        IEnumerable<int> ids = name == "all" ? Rules.Kinds.Select(kind => kind.Id) : [IdOf(name)];
        foreach (int id in ids) Pets.Adopt(player, id);
    }

    [Command("pet-level", "sets a pet's level, and its experience towards the next")]
    public void SetLevel(Player player, string name, int level, int exp = 0)
    {
        Pet pet = Pets.Adopt(player, IdOf(name));
        pet.Level = Math.Clamp(level, 1, Rules.MaxLevel(pet.Id));
        pet.Exp = Math.Clamp(exp, 0, Rules.Of(pet).Exp - 1);
    }

    [Command("pet-mana", "sets a pet's mana")]
    public void SetMana(Player player, string name, int mana)
    {
        Pet pet = Pets.Adopt(player, IdOf(name));
        pet.Mana = Math.Clamp(mana, 0, Rules.Of(pet).Mana);
        pet.RestingSince = Clock.Now;
    }

    [Command("next-defence", "the next shot by or at the player meets this guard: turtle or starfish")]
    public void NextDefence(Player player, string name)
    {
        int id = IdOf(name);
        if (id is not (PetRules.Turtle or PetRules.Starfish)) throw new ControlException($"The {name} is no guard.");
        _nextGuards[player.Uid] = id;
    }

    private int IdOf(string name) =>
        Rules.Kinds.FirstOrDefault(kind => kind.Name == name)?.Id ?? throw new ControlException($"There is no pet \"{name}\".");
}
