namespace Tidewarden.Client;

/// <summary>Lets several holders share one channel of a state: it returns to the default when the last has let go.</summary>
public sealed class StateReferenceCounter(GameState? state, GameStateChannel channel)
{
    private int _referencedCount;

    public bool Value => state;

    /// <summary>The state's default value lets one hold go, the other adds one. A release too many is ignored.</summary>
    public void SetValue(bool value)
    {
        if (state is null) return;
        _referencedCount = Math.Max(0, _referencedCount + (value == state.DefaultValue ? -1 : 1));
        state.SetValue(_referencedCount == 0 ? state.DefaultValue : !state.DefaultValue, channel);
    }

    /// <summary>Adds a hold that is let go exactly once, by disposing it.</summary>
    public Hold Take()
    {
        bool normal = state?.DefaultValue ?? true;
        SetValue(!normal);
        return new Hold(_ => SetValue(normal));
    }
}
