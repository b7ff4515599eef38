namespace Tidewarden.Client;

/// <summary>The jumps to the wheel.</summary>
internal static class WheelJumps
{
    [Jump(JumpType.Wheel, ClosesDialogs = true)]
    [Jump(JumpType.PlayBet, Function = ActivityName.Bet, ClosesDialogs = true)]
    private static IEnumerator ToWheel() => JumpInfoHelper.Turn(NavigationPageIndex.Wheel, CameraStatus.Wheel);
}
