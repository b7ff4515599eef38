namespace Tidewarden.Engine;

/// <summary>The moments of a frame at which a system of the engine can have its turn, in their order.</summary>
public enum FramePhase
{
    /// <summary>What came from outside, before the pointer's events.</summary>
    Events,

    /// <summary>Once for each <see cref="Time.FixedDelta"/> that has passed, so perhaps not at all.</summary>
    Fixed,

    /// <summary>Tweens and clips: after Update, before routines.</summary>
    Motion,

    /// <summary>After LateUpdate.</summary>
    Layout,

    Draw,
}

/// <summary>The one world of a process, and the order of its frame. Everything in it belongs to the main thread.</summary>
public static class World
{
    private static readonly List<Action>[] Hooks = [.. Enum.GetValues<FramePhase>().Select(_ => new List<Action>())];
    private static double _fixedTime;

    internal static List<Node> RootList { get; } = [];

    /// <summary>
    /// Raised by <see cref="Reset"/> once every node is gone. Whoever keeps static state subscribes in a static constructor and
    /// clears it here; subscriptions last as long as the process.
    /// </summary>
    public static event Action? Resetting;

    /// <summary>True during <see cref="Reset"/>, when everything ends: nothing needs to be kept for anybody else.</summary>
    internal static bool IsEnding { get; private set; }

    /// <summary>The nodes without a parent.</summary>
    public static IReadOnlyList<Node> Roots => RootList;

    /// <summary>Gives a system its turn in every frame for as long as the process runs. Call it from a static constructor.</summary>
    public static void Hook(FramePhase phase, Action turn)
    {
        lock (Hooks) Hooks[(int)phase].Add(turn); // a static constructor runs on whichever thread first uses its class
    }

    /// <summary>The first active node, anywhere, that has the path's first name and the rest of the path below it.</summary>
    public static Node? Find(string path)
    {
        string[] parts = path.Split('/', 2);
        return ActiveNodes().Where(node => node.Name == parts[0])
            .Select(node => parts.Length == 1 ? node : node.Find(parts[1]))
            .FirstOrDefault(node => node is { ActiveInTree: true });
    }

    /// <summary>The first component of a kind on an active node. Walks the whole world: not for every frame.</summary>
    public static T? Find<T>() where T : class => ActiveNodes().Select(node => node.Get<T>()).FirstOrDefault(found => found is not null);

    public static IEnumerable<Node> ActiveNodes() => RootList.ToArray().SelectMany(root => root.Branch()).Where(node => node.ActiveInTree);

    /// <summary>Runs frames at the game's rate, as fast as the processor can.</summary>
    public static void StepFrames(int count)
    {
        for (int i = 0; i < count; i++) Step();
    }

    public static void StepSeconds(double seconds) => StepFrames((int)Math.Ceiling(seconds * Time.FrameRate - 1e-4));

    public static void Step() => Step(1f / Time.FrameRate);

    /// <summary>Runs one frame, <paramref name="seconds"/> after the one before.</summary>
    public static void Step(float seconds)
    {
        if (Clock.Provider is SteppedClock clock)
        {
            Background.FinishAll(); // else how many frames a load takes would depend on the machine
            clock.Advance(seconds);
        }

        Time.Advance(seconds);
        Input.BeginFrame();
        Run(FramePhase.Events);
        PointerDispatch.Run();
        Gestures.Run();
        while (Time.Reached(_fixedTime + Time.FixedDelta))
        {
            _fixedTime += Time.FixedDelta;
            Run(FramePhase.Fixed);
            Routines.Resume(ResumePoint.FixedStep);
        }

        Schedule.StartNewcomers();
        Schedule.Updates.Run();
        TimedCalls.Run();
        Run(FramePhase.Motion);
        Routines.Resume(ResumePoint.Frame);
        Schedule.StartNewcomers();
        Schedule.LateUpdates.Run();
        Run(FramePhase.Layout);
        Run(FramePhase.Draw);
        Routines.Resume(ResumePoint.EndOfFrame);
        Schedule.DestroyMarked();
    }

    /// <summary>Ends everything and starts an empty world on the given clock (the system's by default) and seed.</summary>
    public static void Reset(TimeProvider? clock = null, int? seed = null)
    {
        IsEnding = true;
        Routines.StopAll();
        while (RootList.Count > 0) RootList[^1].DestroyNow();
        Routines.StopAll();
        Background.FinishAll();
        TimedCalls.Clear();
        Schedule.Clear();
        Scenes.Reset();
        Application.Reset();
        Input.Reset();
        PointerDispatch.Reset();
        Gestures.Reset();
        foreach (Action listener in Delegate.EnumerateInvocationList(Resetting)) Log.Guard(listener);
        _fixedTime = 0;
        Time.Reset();
        Clock.Reset(clock ?? TimeProvider.System);
        Chance.Reset(seed);
        IsEnding = false;
    }

    private static void Run(FramePhase phase)
    {
        List<Action> turns = Hooks[(int)phase];
        for (int i = 0; i < turns.Count; i++) Log.Guard(turns[i]);
    }
}
