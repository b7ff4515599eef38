namespace Tidewarden.Client;

/// <summary>
/// A switch that many may hold at once, each on its own channel. It has its default value only while no channel asks for the other.
/// A channel does not count: several holders of one channel share a <see cref="StateReferenceCounter"/>.
/// </summary>
public sealed class GameState(bool defaultValue, string tag)
{
    private ulong _stateChannels = defaultValue ? ulong.MaxValue : 0;

    /// <summary>Called inside <see cref="SetValue"/>, only when the value really changed.</summary>
    public event Action<bool>? OnValueChanged;

    /// <summary>Gets every hold of this state, too, but for the one of <see cref="GameStateChannel.TopBar"/>.</summary>
    internal GameState? Pages { get; init; }

    public bool DefaultValue => defaultValue;

    /// <summary>When it last changed, in <see cref="Time.Now"/>.</summary>
    public float ChangedAt { get; private set; }

    public bool Value => defaultValue ? _stateChannels == ulong.MaxValue : _stateChannels != 0;

    public static implicit operator bool(GameState? state) => state?.Value ?? false;

    public void SetValue(bool value, GameStateChannel channel)
    {
        bool oldValue = Value;
        ulong oldChannels = _stateChannels;
        _stateChannels = value ? _stateChannels | Bit(channel) : _stateChannels & ~Bit(channel);
        if (channel != GameStateChannel.TopBar) Pages?.SetValue(value, channel);
        if (Value != oldValue)
        {
            ChangedAt = Time.Now;
            TellListeners();
        }

        if (Debug.enabled && _stateChannels != oldChannels && !Utils.IsEditor && CanFreezeTheScreen)
        {
            Debug.LogFormat("[GameState][{0}] SetValue({1}, {2}); oldValue={3}, _stateChannels:{4:x}, Value:{5}",
                tag, value, channel, oldValue, _stateChannels, Value);
        }
    }

    /// <summary>Who holds the state away from its default: "Guide;Wheel".</summary>
    public string GetChangedChannels()
    {
        return string.Join(';', Enum.GetValues<GameStateChannel>().Where(channel => IsOn(channel) != defaultValue));
        bool IsOn(GameStateChannel channel) => (_stateChannels & Bit(channel)) != 0;
    }

    public override string ToString() => Value.ToString();

    private bool CanFreezeTheScreen => tag is "ContentEnabled" or "UnderPopupEnabled" or "InputEnabled" or "LoadingActive"
        or "WheelButonEnabled" or "BuildButtonEnabled" or "CameraSwipEnabled";

    // One that throws must not keep the others from following, nor the caller from getting its hold back.
    private void TellListeners()
    {
        foreach (Action<bool> listener in Delegate.EnumerateInvocationList(OnValueChanged)) Log.Guard(listener, Value);
    }

    private static ulong Bit(GameStateChannel channel) => 1UL << (int)channel;
}
