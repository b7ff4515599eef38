namespace Tidewarden.Client;

/// <summary>The jump to the pets.</summary>
internal static class PetJumps
{
    [Jump(JumpType.Pet, Function = ActivityName.Pet)]
    private static void ToPet() => UIPetMgr.Instance.Show();
}
