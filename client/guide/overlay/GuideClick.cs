namespace Tidewarden.Client;

/// <param name="localOffset">In the space of an interface node, or of the parent of a thing in the scene.</param>
public sealed record GuideClickTarget(Node transform, float scale = 1, Vector3 localOffset = default);

/// <summary>The tapping hand, on any node and without a guide. It belongs on an overlay canvas.</summary>
public sealed class GuideClick : TimedHint
{
    [Bound] private Node content = null!;

    public GuideClickTarget? target { get; set; }

    public void Show(GuideClickTarget clickTarget, float showDelay)
    {
        target = clickTarget;
        Show(showDelay);
    }

    public void PlayAudio(string name) => GuideAudioPlayer.Instance.PlayAudio(name);

    protected override void Present(bool shown) => content.SetActive(shown);

    protected override void LateUpdate()
    {
        if (visible && target is { transform.IsDestroyed: false })
            PlaceOn(content, target.transform, target.localOffset, target.scale);
    }
}
