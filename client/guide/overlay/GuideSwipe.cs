namespace Tidewarden.Client;

/// <summary>The hand that swipes to the left or, mirrored, to the right.</summary>
public sealed class GuideSwipe : TimedHint
{
    [Bound] private Node content = null!;

    public bool isLeft
    {
        set => content.LocalEuler = new Vector3(0, value ? 0 : 180, 0);
    }

    public void Show(bool left, float delay)
    {
        isLeft = left;
        Show(delay);
    }

    protected override void Present(bool shown) => content.SetActive(shown);
}
