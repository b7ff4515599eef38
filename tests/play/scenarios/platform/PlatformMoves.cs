using Tidewarden.Client;

namespace Tidewarden.Play;

internal sealed class PlatformMoves : RandomMoves
{
    private static readonly string[] Controls =
        ["Day/Switch", "Night/Switch", "Chat/Switch", "Sound/Mute", "Music/Slider", "Pushes/About", "Doors/Film", "Doors/Help", "Doors/Code"];

    private static readonly string[] CollectorFaults = ["drop 5", "stall 2", "delay 3 40s", "refuse 5 500"];

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (2, InGame(ChangeSettings)),
        (1, InGame(() => Do($"open-link gift-link {Chance.Pick([0, 1, 2, 9])}"))),
        (1, () => Do($"window-focus {Chance.Value < 0.5f}")),
        (1, () => Do($"server {Chance.Pick(CollectorFaults)} collector/")),
    ];

    public override string Unrest() =>
        CGUtils.IsPlaying || CGUtils.IsPreparing ? "the film plays"
        : NodeSearch.Find(nameof(PermissionSheet)) is null ? "" : "the permission sheet stands";

    public override bool Leave() => Tap("CG/btn") || Tap(Chance.Pick(["PermissionSheet/Allow", "PermissionSheet/Deny"]));

    private void ChangeSettings()
    {
        foreach (string path in (string[])["Right/Menu", "UIMenu/settings", Chance.Pick(Controls), "NotificationPanel/LargeBtn"])
            if (Tap(path)) Do($"frames {Chance.Range(1, 30)}");
    }
}
