namespace Tidewarden.Client;

/// <summary>Holds a game state at a value while its node is switched on. All of them share one channel, and the last to go gives it back.</summary>
public sealed class KeepStateOnEnable : Component
{
    private static readonly Dictionary<StateName, StateReferenceCounter> s_stateDict = [];

    [Bound] private StateName _stateName = StateName.None;
    [Bound] private bool _value = false;

    // The counter that OnEnable used, for OnDisable: after a logout the shared ones belong to the next login's states.
    private StateReferenceCounter? _counter;

    public enum StateName { None, UnderPopupEnabled, ContentEnabled }

    public static void ClearDict() => s_stateDict.Clear();

    protected override void OnEnable()
    {
        _counter = CounterOf(_stateName);
        _counter?.SetValue(_value);
    }

    protected override void OnDisable() => _counter?.SetValue(!_value);

    private static StateReferenceCounter? CounterOf(StateName name)
    {
        if (name == StateName.None || GameStateMgr.Instance is not { } states) return null;
        if (s_stateDict.TryGetValue(name, out StateReferenceCounter? counter)) return counter;
        GameState state = name == StateName.ContentEnabled ? states.ContentEnabled : states.UnderPopupEnabled;
        counter = new StateReferenceCounter(state, GameStateChannel.KeepStateOnEnable);
        s_stateDict[name] = counter;
        return counter;
    }
}
