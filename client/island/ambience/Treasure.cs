namespace Tidewarden.Client;

/// <summary>The chest where the paths of the player's island meet. It opens when the island is finished.</summary>
public sealed class Treasure : Component
{
    [Bound] private Animator animator = null!;
    [Bound] private Node particle = null!;

    public bool IsOpen => particle.Active;

    /// <summary>A routine: ends when the chest is open.</summary>
    public IEnumerator Open()
    {
        particle.SetActive(true);
        animator.Replay();
        animator.Speed = 1;
        do yield return null;
        while (!IsAnimationComplete());
    }

    public bool IsAnimationComplete() => animator.NormalizedTime >= 1;

    protected override void OnEnable()
    {
        particle.SetActive(false);
        animator.Speed = 0;
        Node.LocalPosition = Island.GetTreasureConfig(Global.islandData.islandId);
    }
}
