using System.Globalization;

namespace Tidewarden.Client;

/// <summary>The one share of a bridge that waits for its result.</summary>
internal sealed class PendingShare
{
    private Action<bool, string?>? _currentNativeShareCallback;

    /// <summary>Make one only for a static field: it listens to the world's resets for as long as the process runs.</summary>
    public PendingShare() => World.Resetting += () => _currentNativeShareCallback = null;

    /// <param name="start">False when no side has taken the share, so that no result will come.</param>
    public void Begin(Action<bool, string?>? callback, Func<bool> start)
    {
        Finish(success: false, null);
        _currentNativeShareCallback = callback;
        if (!start()) Finish(success: false, null);
    }

    public void Complete(string result)
    {
        if (!int.TryParse(result, CultureInfo.InvariantCulture, out int code))
        {
            Debug.LogError("OnLaunchNativeShareComplete Error result:", result);
            code = -1;
        }

        Debug.Log("OnLaunchNativeShareComplete ", code);
        Finish(code == 0, result);
    }

    private void Finish(bool success, string? result)
    {
        Action<bool, string?>? callback = _currentNativeShareCallback;
        _currentNativeShareCallback = null;
        callback?.Invoke(success, result);
    }
}
