using Tidewarden.Client;

namespace Tidewarden.Play;

internal sealed class PetMoves : RandomMoves
{
    private static readonly string[] Names = ["goldfish", "eel", "turtle", "octopus", "starfish", "shark"];

    private static UIPetMgr Screens => UIPetMgr.Instance;

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (2, InGame(() =>
        {
            if (PetSteps.Entrance is { } place) Do($"click-at {place.X:0} {place.Y:0}");
        })),
        (3, () => Tap("UIPetCard")),
        (1, () => Tap("UIPet/Sockets/Socket0_")),
        (1, InGame(() => Do($"reward pet-{Chance.Range(1, 7)} 1"))),
    ];

    public override void Prepare()
    {
        if (Chance.Value < 0.5f) Do("server unlock pet");
        if (Chance.Value < 0.5f) return;
        Array.ForEach(["server pet all", "server set heart 3", "server set petExp 500"], Do);
        foreach (string name in Names)
            if (Chance.Value < 0.5f) Do($"server pet-mana {name} {Chance.Range(0, 100)}");
    }

    public override string Unrest() => Screens.Active || EnterSeabedEffect.Instance.Visible ? "the player is with the pets" : "";

    public override bool Leave()
    {
        if (!Screens.Active || GuideMgr.Instance.IsGuideing) return false;
        if (Screens.IsCarryMasking) Do("key escape");
        else return Tap("UIPetDetail/Close") || Tap("UIPet/Top/Back");
        return true;
    }
}
