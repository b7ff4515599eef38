namespace Tidewarden.Client;

/// <summary>Tells its window whether it is in front: the pet is drawn over all windows, and must not cover the next one.</summary>
public sealed class UIPetDetailDrawPicController : Component
{
    private readonly Listeners _listeners = new();

    /// <summary>The names of this window and of those opened since. A set, because an open window can be opened again.</summary>
    private readonly HashSet<string> _opened = [];
    private Action<bool>? _isCurWinCallback;

    public void SetWinActions(Action<bool> isInFront) => _isCurWinCallback = isInFront;

    protected override void OnEnable()
    {
        _opened.Clear();
        _listeners.On<BackInfo>(EventNames.OpenWindow, window => Note(_opened.Add(window.name)));
        _listeners.On<BackInfo>(EventNames.CloseWindow, window => Note(_opened.Remove(window.name)));
    }

    protected override void OnDisable() => _listeners.Clear();

    // This window's own opening is the first, so it is in front while its name is the only one.
    private void Note(bool isNews)
    {
        if (isNews) _isCurWinCallback?.Invoke(_opened.Count == 1);
    }
}
