namespace Tidewarden.Client;

/// <summary>
/// Holds on input, content and loading that last as long as something else does. Each is let go on every way out: end, stop,
/// error, logout. A routine handed in is run here, and the handle says whether it failed.
/// </summary>
public sealed class GameStateUtils : ComponentSingleton<GameStateUtils>
{
    // So that a hold of some seconds ends after the motion of the same length that it covers.
    private const float ExtraSeconds = 0.04f;

    private StateReferenceCounter _content = null!;
    private StateReferenceCounter _input = null!;
    private StateReferenceCounter _loading = null!;

    public static Routine DisableInputUntil(float seconds) => DisableInputUntil(Wait.Seconds(seconds + ExtraSeconds));
    public static Routine DisableInputUntil(IEnumerator? routine) => KeepStateUntil(HoldInput(), routine);
    public static Routine DisableInputUntil(IOperation? operation) => KeepStateUntil(HoldInput(), operation);
    public static Routine DisableInputUntil(Wait? wait) => KeepStateUntil(HoldInput(), wait);
    public static Routine DisableInputUntil(Func<bool>? condition) => DisableInputUntil(AsOperation(condition));

    public static Routine DisableContentUntil(IEnumerator? routine) => KeepStateUntil(HoldContent(), routine);
    public static Routine DisableContentUntil(IOperation? operation) => KeepStateUntil(HoldContent(), operation);
    public static Routine DisableContentUntil(Wait? wait) => KeepStateUntil(HoldContent(), wait);
    public static Routine DisableContentUntil(Func<bool>? condition) => DisableContentUntil(AsOperation(condition));

    public static Routine ActiveLoadingUntil(IEnumerator? routine) => KeepStateUntil(HoldLoading(), routine);
    public static Routine ActiveLoadingUntil(IOperation? operation) => KeepStateUntil(HoldLoading(), operation);
    public static Routine ActiveLoadingUntil(Wait? wait) => KeepStateUntil(HoldLoading(), wait);
    public static Routine ActiveLoadingUntil(Func<bool>? condition) => ActiveLoadingUntil(AsOperation(condition));

    internal static Hold HoldInput() => Take(Instance?._input);
    internal static Hold HoldContent() => Take(Instance?._content);
    internal static Hold HoldLoading() => Take(Instance?._loading);

    protected override void OnAwake()
    {
        var states = Node.Require<GameStateMgr>();
        _content = new StateReferenceCounter(states.ContentEnabled, GameStateChannel.GameStateUtils);
        _input = new StateReferenceCounter(states.InputEnabled, GameStateChannel.GameStateUtils);
        _loading = new StateReferenceCounter(states.LoadingActive, GameStateChannel.GameStateUtils);
    }

    // Before the first main controller there is nothing to hold, but what was handed in still runs.
    private static Hold Take(StateReferenceCounter? counter) => counter?.Take() ?? new Hold(_ => { });

    private static Routine KeepStateUntil(Hold hold, object? end) =>
        hold.During(Instance?.Run(Await(end)) ?? CoroutineProxy.Start(Await(end)));

    private static IOperation? AsOperation(Func<bool>? condition) => condition == null ? null : Wait.Until(condition);

    private static IEnumerator Await(object? end)
    {
        if (end != null) yield return end;
    }
}
