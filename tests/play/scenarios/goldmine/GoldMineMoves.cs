using Tidewarden.Client;

namespace Tidewarden.Play;

internal sealed class GoldMineMoves : RandomMoves
{
    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (1, InGame(() => Jump(JumpType.GoldIsland))),
        (1, () => Tap("UISavingPot/Panel/Claim")),
        (1, () => Tap("UISavingPot/Panel/Upgrade")),
    ];

    public override void Prepare()
    {
        if (Chance.Value < 0.5f) Do("server unlock mineShell");
        if (Chance.Value < 0.5f) Do($"server mine fill {Chance.Range(0, 101)}");
    }

    public override string Unrest() => Global.Camera?.Status == CameraStatus.SavingPot ? "the player is in the mine" : "";

    public override bool Leave() => Tap("UISavingPot/Detail/Frame/Close") || Tap("UISavingPot/Close");
}
