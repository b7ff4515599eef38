namespace Tidewarden.Engine;

/// <summary>Who is due for Start, Update, LateUpdate and destruction.</summary>
internal static class Schedule
{
    private static readonly List<Component> Newcomers = [];
    private static readonly List<IDestroyable> Marked = [];

    public static StepList Updates { get; } = new(ComponentStep.Update);

    public static StepList LateUpdates { get; } = new(ComponentStep.LateUpdate);

    public static void AddNewcomer(Component component) => Newcomers.Add(component);

    public static void Mark(IDestroyable thing) => Marked.Add(thing);

    public static void StartNewcomers()
    {
        for (int i = 0; i < Newcomers.Count; i++) Newcomers[i].StartIfDue();
        Newcomers.Clear();
    }

    public static void DestroyMarked()
    {
        for (int i = 0; i < Marked.Count; i++) Marked[i].DestroyNow();
        Marked.Clear();
    }

    public static void Clear()
    {
        Newcomers.Clear();
        Marked.Clear();
    }

    /// <summary>Components in the order in which they were enabled. They may come and go while the list runs.</summary>
    internal sealed class StepList(ComponentStep step)
    {
        private readonly List<Component?> _components = [];
        private bool _hasGaps;

        public void Add(Component component) => _components.Add(component);

        public void Remove(Component component)
        {
            int index = _components.LastIndexOf(component);
            if (index < 0) return;
            _components[index] = null;
            _hasGaps = true;
        }

        public void Run()
        {
            if (_hasGaps) _components.RemoveAll(static component => component is null);
            _hasGaps = false;
            // One that is switched off and on in its own step joins at the end; it must not run twice.
            for (int i = 0, count = _components.Count; i < count; i++)
                if (_components[i] is { HasStarted: true } component) component.Call(step);
        }
    }
}
