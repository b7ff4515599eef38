namespace Tidewarden.Client;

/// <summary>Tells its window whether it is in front: the pet is drawn over all windows, and must not cover the next one.</summary>
public sealed class UIPetDetailDrawPicController : Component
{
    private readonly Listeners _listeners = new();

    /// <summary>By their names: an open window can be opened again.</summary>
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

    // The window's own opening is the first.
    private void Note(bool isNews)
    {
        if (isNews) _isCurWinCallback?.Invoke(_opened.Count == 1);
    }
}
