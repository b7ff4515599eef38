namespace Tidewarden.Client;

/// <summary>Hides another node for a moment whenever its own is switched on.</summary>
public sealed class Delay : Component
{
    [Bound] public float delayTime = 1;
    [Bound] public Node? child;

    protected override void OnEnable()
    {
        if (child == null) return;
        child.SetActive(false);
        CancelCalls();
        After(delayTime, () => child.Alive()?.SetActive(true));
    }
}
