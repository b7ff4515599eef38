namespace Tidewarden.Client;

/// <summary>Restarts two shield effects at the events of its node's clip.</summary>
public sealed class BetAnimationClip : Component
{
    [Bound] public Node shieldShow = null!;
    [Bound] public Node shieldInset = null!;

    public void ShieldShowEffect() => shieldShow.Restart();

    public void ShieldInsetEffect()
    {
        shieldInset.Position = Node.Position;
        shieldInset.Restart();
    }
}
