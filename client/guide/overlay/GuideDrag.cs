namespace Tidewarden.Client;

/// <summary>A hand that comes down, drags with a streak behind it, lifts, and does so again until it is hidden.</summary>
public sealed class GuideDrag : Component
{
    private const float RestSeconds = 3, ShortLine = 12, LineShare = 0.6f, HandLifted = 1.6f, HandDown = 0.8f;

    [Bound] private Rect container = null!;

    /// <summary>Marks where the drag began.</summary>
    [Bound] private Rect fingerDown = null!;
    [Bound] private Image hand = null!;
    [Bound] private Image line = null!;

    public bool visible => container.Node.Active;

    public void Show(Vector2 startAnchorPos, Vector2 endAnchorPos, float delay) =>
        Play(startAnchorPos, endAnchorPos, delay, () => Show(startAnchorPos, endAnchorPos, RestSeconds));

    /// <param name="isLeft">Every other drag goes the opposite way.</param>
    /// <param name="nextDelay">Before the second drag; the later ones follow at once.</param>
    public void ShowSlidingAround(Vector2 startAnchorPos, Vector2 endAnchorPos, bool isLeft, float delay, float nextDelay)
    {
        Vector2 nextEnd = isLeft ? -endAnchorPos : endAnchorPos;
        Play(startAnchorPos, endAnchorPos, delay, () => ShowSlidingAround(startAnchorPos, nextEnd, isLeft, nextDelay, 0));
    }

    public void Hide()
    {
        foreach (object moving in (ReadOnlySpan<object>)[container.Node, hand, hand.Node, line, line.Node])
            Tween.StopAll(moving);
        container.Node.SetActive(false);
        fingerDown.Node.SetActive(false);
    }

    private void Play(Vector2 start, Vector2 end, float delay, Action again)
    {
        Hide();
        container.Node.SetActive(true);
        container.AnchoredPosition = fingerDown.AnchoredPosition = start;
        Vector2 back = start - end;
        line.Node.LocalEuler = new Vector3(0, 0, float.RadiansToDegrees(MathF.Atan2(back.Y, back.X)));
        line.Rect.Width = ShortLine;
        line.Alpha = 0;
        hand.Alpha = 0;
        hand.Node.LocalScale = new Vector3(HandLifted);

        hand.FadeTo(1, 0.4f).Delayed(delay);
        hand.Node.ScaleTo(HandDown, 0.4f).Delayed(delay).OnStart(() => fingerDown.Node.SetActive(true))
            .OnComplete(() => Drag(end, back.Length(), again));
    }

    private void Drag(Vector2 end, float length, Action again)
    {
        Vector2 shortSize = line.Rect.Size;
        line.FadeTo(1, 0.2f).Delayed(0.1f);
        line.Rect.ResizeTo(shortSize with { X = LineShare * length }, 0.3f).Delayed(0.5f).OnComplete(() =>
        {
            line.Rect.ResizeTo(shortSize, 0.3f).Delayed(0.2f);
            line.FadeTo(0, 0.2f).Delayed(0.3f);
        });
        container.SlideTo(end, 0.6f).Delayed(0.5f).OnComplete(() =>
        {
            fingerDown.Node.SetActive(false);
            hand.FadeTo(0, 0.3f).OnComplete(again);
        });
    }
}
