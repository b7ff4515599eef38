using Tidewarden.Client;

namespace Tidewarden.Play;

internal sealed class GoldMineMoves : RandomMoves
{
    /// <summary>The mine is emptied behind the client's back, and then there is nothing to claim.</summary>
    public override IEnumerable<string> ErrorsOfFaults => ["mineShell/money/ ErrorCode"];

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (1, InGame(() => Jump(JumpType.GoldIsland))),
        (1, InGame(() => Do($"server mine fill {Chance.Range(0, 101)}"))),
        (1, () => Tap("UISavingPot/Panel/Claim")),
        (1, () => Tap("UISavingPot/Panel/Upgrade")),
    ];

    public override void Prepare()
    {
        if (Chance.Value < 0.5f) Do("server unlock mineShell");
    }

    public override string Unrest() => Global.Camera?.Status == CameraStatus.SavingPot ? "the player is in the mine" : "";

    public override bool Leave() => Tap("UISavingPot/Detail/Frame/Close") || Tap("UISavingPot/Close");
}
