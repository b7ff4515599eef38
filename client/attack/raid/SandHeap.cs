namespace Tidewarden.Client;

/// <summary>The heap with the red cross on an island of a raid. All three look alike until they are opened.</summary>
public sealed class SandHeap : Component
{
    [Bound] private Animator _animator = null!;
    [Bound] private Node _top = null!;

    public Vector3 Top => _top.Position;

    /// <summary>Lays it, untouched, where the island has room for it.</summary>
    public void Bury(int islandId)
    {
        Node.LocalPosition = Island.GetTreasureConfig(islandId);
        Node.Restart();
    }

    public void SetDigging(bool digging) => _animator.SetBool("Digging", digging);

    public void Open(bool isKings) => _animator.SetTrigger(isKings ? "Chest" : "Coins");
}
