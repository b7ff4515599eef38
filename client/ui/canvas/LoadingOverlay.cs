namespace Tidewarden.Client;

/// <summary>Shows the loading mark on its node, the game canvas's top layer, while anybody holds the loading state.</summary>
public sealed class LoadingOverlay : Component
{
    private readonly Listeners _listeners = new();
    private LoadingItem? _mark;

    /// <summary>Shows a text under the loading mark until the mark disappears. Does nothing while there is no mark.</summary>
    public void SetLoadingText(string? text)
    {
        if (_mark is not { IsRunning: true }) return;
        _mark.SetLoadingText(text);
        FaultRecovery.NoteAnswer(); // a wait that tells the player how long it lasts
    }

    protected override void OnEnable()
    {
        if (GameStateMgr.Instance is { } states) _listeners.On(states.LoadingActive, OnLoadingActiveChanged);
    }

    protected override void OnDisable() => _listeners.Clear();

    private void OnLoadingActiveChanged(bool value)
    {
        if (value && Global.gameStatus == GameStatus.Playing)
            _mark ??= Global.Assets.loadingPrefab?.Instantiate<LoadingItem>(Node);
        _mark?.Node.SetActive(value);
    }
}
