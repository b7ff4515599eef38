namespace Tidewarden.Client;

/// <summary>The shade that a guide lays over the wheel.</summary>
public sealed class WheelMask : Component
{
    public const float duration = 0.5f;

    [Bound] public CanvasGroup canvasGroup = null!;

    public void Show(bool animation)
    {
        Node.SetActive(true);

        // A fade-out that is still running would switch it off at its end.
        Tween.StopAll(canvasGroup);
        if (animation) canvasGroup.FadeTo(1, duration);
        else canvasGroup.Alpha = 1;
    }

    public void Hide(bool animation)
    {
        Tween.StopAll(canvasGroup);
        Tween fade = canvasGroup.FadeTo(0, duration).OnComplete(() => Node.SetActive(false));
        if (!animation) fade.Complete();
    }

    protected override void Awake() => canvasGroup.Alpha = 0;
}
