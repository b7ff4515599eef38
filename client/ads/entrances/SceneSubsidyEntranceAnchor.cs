namespace Tidewarden.Client;

/// <summary>Refreshes its entrances whenever an offer changes. It stays on while they come and go.</summary>
public sealed class SceneSubsidyEntranceAnchor : Component
{
    [Bound] private List<SceneSubsidyEntrance> _entranceList = [];

    private readonly Listeners _listeners = new();

    /// <param name="args">True when the place has just come up.</param>
    public void SetStatus(object? args)
    {
        foreach (SceneSubsidyEntrance entrance in _entranceList)
            CoroutineProxy.Start(entrance.RefreshStatus(args is true));
    }

    protected override void OnEnable()
    {
        _listeners.On(EventNames.RefreshSceneSubsidyStatus, SetStatus);
        _listeners.On(EventNames.OnGetSceneSubsidyReward, SetStatus);
        SetStatus(true);
    }

    protected override void OnDisable() => _listeners.Clear();
}
