using System.Text.Json;

namespace Tidewarden.Server;

/// <summary>
/// What is to go wrong with the next requests. A fault that names a path waits for requests whose path begins so; "cdn/" is the
/// content host and "api/" the platform service. A fault without a path leaves both alone, and the pages of every <see cref="IWebFeature"/>.
/// </summary>
internal sealed class Faults : Feature, IKeepsPace
{
    private readonly List<Planned> _planned = [];

    /// <summary>The requests that wait, by their numbers, and until when.</summary>
    private readonly Dictionary<string, long> _held = [];

    /// <summary>Called outside any transaction. A request that waits is held until <see cref="Release"/>.</summary>
    public Fault? Take(string path, string number)
    {
        lock (_planned)
        {
            if (NextFor(path) is not { } next) return null;
            Fault fault = next.Fault;
            if (fault.Kind == FaultKind.Delay) _held[number] = Clock.Microseconds + (long)fault.Delay.TotalMicroseconds;
            if (fault.Kind == FaultKind.Stall) _held[number] = long.MaxValue;
            next.Left--;
            if (next.Left == 0) _planned.Remove(next);
            return fault;
        }
    }

    public void Release(string number)
    {
        lock (_planned) _held.Remove(number);
    }

    public bool Holds(string number)
    {
        lock (_planned) return _held.ContainsKey(number);
    }

    /// <summary>On a stepped clock a delay ends here, between two frames, and so always in the same one.</summary>
    public void CatchUp()
    {
        lock (_planned)
        {
            foreach ((string number, long due) in _held)
            {
                if (due <= Clock.Microseconds) _held.Remove(number);
            }
        }
    }

    [Command("drop", "closes the connection of the next requests before they are carried out")]
    public void Drop(int count, string path = "") => Plan(count, path, new Fault(FaultKind.Drop));

    [Command("hide", "answers the next requests with HTTP 404, as for a file that is not there")]
    public void Hide(int count, string path = "") => Plan(count, path, new Fault(FaultKind.Hide));

    [Command("lose", "carries the next requests out, and closes the connection instead of answering")]
    public void Lose(int count, string path = "") => Plan(count, path, new Fault(FaultKind.Lose));

    [Command("cut", "carries the next requests out, and sends half of the answer")]
    public void Cut(int count, string path = "") => Plan(count, path, new Fault(FaultKind.Cut));

    [Command("stall", "carries the next requests out, sends half of the answer, and then nothing until the sender gives up")]
    public void Stall(int count, string path = "") => Plan(count, path, new Fault(FaultKind.Stall));

    [Command("garble", "carries the next requests out, and changes one byte in the middle of the answer")]
    public void Garble(int count, string path = "") => Plan(count, path, new Fault(FaultKind.Garble));

    [Command("delay", "lets the next requests wait (delay 1 3s); one whose sender gives up meanwhile is dropped")]
    public void Delay(int count, TimeSpan time, string path = "") => Plan(count, path, new Fault(FaultKind.Delay, time));

    [Command("refuse", "answers the next requests with an error code")]
    public void RefuseNext(int count, int code = (int)ZALT_ERR.EInternal, string path = "") =>
        Plan(count, path, new Fault(FaultKind.Answer, Instead: new Reply((ZALT_ERR)code)));

    [Command("answer", "answers the next request to a path with this JSON as its data, and does not carry it out")]
    public void AnswerNext(string path, string data)
    {
        try
        {
            Plan(1, path, new Fault(FaultKind.Answer, Instead: new Reply(ZALT_ERR.Init).Beside("data", JsonNode.Parse(data) ?? new JsonObject())));
        }
        catch (JsonException fault)
        {
            throw new ControlException("That is no JSON: " + fault.Message);
        }
    }

    [Command("mend", "forgets the faults that are still waiting")]
    public void Mend()
    {
        lock (_planned) _planned.Clear();
    }

    private Planned? NextFor(string path)
    {
        return _planned.Find(plan => plan.Path == "" ? IsOfTheGame() : IsBelow(plan.Path));

        bool IsOfTheGame() =>
            !IsBelow(ContentHost.Root) && !IsBelow(PlatformService.Root) && !Array.Exists(Game.All<IWebFeature>(), site => IsBelow(site.WebRoot));

        bool IsBelow(string root) => path.StartsWith(root, StringComparison.Ordinal);
    }

    private void Plan(int count, string path, Fault fault)
    {
        if (count < 1) throw new ControlException("The count must be at least 1.");
        lock (_planned) _planned.Add(new Planned(path, fault) { Left = count });
    }

    private sealed class Planned(string path, Fault fault)
    {
        public string Path => path;
        public Fault Fault => fault;
        public int Left { get; set; }
    }
}

internal sealed record Fault(FaultKind Kind, TimeSpan Delay = default, Reply? Instead = null);

internal enum FaultKind
{
    Drop,
    Hide,
    Lose,
    Cut,
    Stall,
    Garble,
    Delay,
    Answer,
}
