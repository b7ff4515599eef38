namespace Tidewarden.Client;

/// <summary>Tells its window whether it is in front: the pet is drawn over all windows, and must not cover the next one.</summary>
public sealed class UIPetDetailDrawPicController : Component
{
    private readonly Listeners _listeners = new();
    private Action<bool>? _isCurWinCallback;
    private int openedWinCount;

    public void SetWinActions(Action<bool> isInFront) => _isCurWinCallback = isInFront;

    protected override void OnEnable()
    {
        openedWinCount = 0;
        _listeners.On(EventNames.OpenWindow, () => Count(1));
        _listeners.On(EventNames.CloseWindow, () => Count(-1));
    }

    protected override void OnDisable() => _listeners.Clear();

    // The window's own opening is the first.
    private void Count(int change)
    {
        openedWinCount += change;
        _isCurWinCallback?.Invoke(openedWinCount == 1);
    }
}
