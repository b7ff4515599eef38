namespace Tidewarden.Engine;

/// <summary>Calls that wait for a moment of game time, for as long as their owner exists.</summary>
internal static class TimedCalls
{
    private static readonly List<Call> Calls = [];

    public static void Add(IDestroyable owner, Action action, string? name, float seconds, float? interval) =>
        Calls.Add(new Call(owner, action, name ?? action.Method.Name, interval) { Due = Time.ExactNow + seconds });

    public static void Cancel(IDestroyable owner, string? name)
    {
        foreach (Call call in Calls)
            if (call.Owner == owner && (name is null || call.Name == name)) call.Ended = true;
    }

    public static void Run()
    {
        for (int i = 0, count = Calls.Count; i < count; i++)
        {
            Call call = Calls[i];
            call.Ended |= call.Owner.IsDestroyed;
            if (call.Ended || !Time.Reached(call.Due)) continue;
            if (call.Interval is { } interval) call.Due = Math.Max(call.Due + interval, Time.ExactNow);
            else call.Ended = true;
            Log.Guard(call.Action);
        }

        Calls.RemoveAll(static call => call.Ended);
    }

    public static void Clear() => Calls.Clear();

    private sealed record Call(IDestroyable Owner, Action Action, string Name, float? Interval)
    {
        public double Due { get; set; }

        public bool Ended { get; set; }
    }
}
