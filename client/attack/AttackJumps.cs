namespace Tidewarden.Client;

/// <summary>The jump to those who have attacked the player.</summary>
internal static class AttackJumps
{
    [Jump(JumpType.BadMan)]
    private static IEnumerator ToBadMan() => JumpInfoHelper.Open(WinID.UIBadMan);
}
