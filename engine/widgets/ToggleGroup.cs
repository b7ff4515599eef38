namespace Tidewarden.Engine;

/// <summary>Of its toggles at most one is on. Toggles on its direct children join by themselves.</summary>
public sealed class ToggleGroup : Component
{
    private readonly List<Toggle> _toggles = [];

    /// <summary>Another toggle has been switched on.</summary>
    public event Action<Toggle>? Changed;

    public Toggle? Chosen => _toggles.Find(toggle => toggle.IsOn);

    internal void Add(Toggle toggle) => _toggles.Add(toggle);

    internal void Remove(Toggle toggle) => _toggles.Remove(toggle);

    internal void Tell(Toggle chosen) => Changed?.Invoke(chosen);

    internal void SwitchOffOthers(Toggle chosen, bool tell)
    {
        // A listener may add or remove toggles.
        foreach (Toggle toggle in _toggles.ToArray())
            if (toggle != chosen) toggle.Set(on: false, tell);
    }
}
