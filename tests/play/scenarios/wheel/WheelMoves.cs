namespace Tidewarden.Play;

internal sealed class WheelMoves : RandomMoves
{
    private static readonly string[] Sectors = ["shield", "shield shield shield shield", "tili", "steal", "fire"];

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (5, () => Tap("WheelButton")),
        (2, Hold),
        (1, InGame(() => DoIfPossible($"server next-spin {Chance.Pick(Sectors)}"))),
    ];

    public override void Prepare()
    {
        if (Chance.Value < 0.4f) Do($"server set tili {Chance.Pick([2, 9, 400])}");
    }

    private void Hold()
    {
        if (NodeSearch.Find("WheelButton") is { } button)
            Do($"swipe {button.ScreenCenter.X:0} {button.ScreenCenter.Y:0} 0 0 {Chance.Pick(["0.5", "1.3", "4"])}");
    }
}
