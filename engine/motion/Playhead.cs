namespace Tidewarden.Engine;

/// <summary>
/// The time in one run of a clip or animation. However large a step is, <see cref="Next"/> hands out every event and
/// every end of a round that lies in it, in order and once.
/// </summary>
internal struct Playhead(float length, bool loops, IReadOnlyList<MotionEvent> events)
{
    private const double Slack = 1e-5; // frame times are summed in floating point

    private double _elapsed;
    private int _nextEvent;

    /// <summary>Rounds whose end has been handed out.</summary>
    public int Rounds { get; private set; }

    public readonly bool Loops => loops && length > 0;

    public readonly bool Finished => !Loops && Rounds > 0;

    public readonly double Elapsed => _elapsed;

    /// <summary>Rounds played, with the fraction; it goes on growing after the end.</summary>
    public readonly float Normalized => length > 0 ? (float)((_elapsed + Slack) / length) : 1;

    /// <summary>The time within the round.</summary>
    public readonly float Time
    {
        get
        {
            double time = Loops ? (_elapsed + Slack) % length - Slack
                : _elapsed + Slack >= length ? length
                : _elapsed;
            return time > 0 ? (float)time : 0;
        }
    }

    public void Advance(float seconds) => _elapsed += Math.Max(0, seconds);

    /// <summary>Goes to a time without handing out what lies before it.</summary>
    public void Seek(float seconds)
    {
        _elapsed = Math.Max(0, seconds);
        Rounds = Loops ? (int)(_elapsed / length) : 0;
        _nextEvent = 0;
        while (_nextEvent < events.Count && events[_nextEvent].Time < Time) _nextEvent++;
    }

    /// <summary>False when nothing more is due; else an event, or null for the end of a round.</summary>
    public bool Next(out MotionEvent? due)
    {
        due = null;
        if (Finished) return false;
        double reached = _elapsed + Slack - (double)Rounds * length;
        if (_nextEvent < events.Count)
        {
            if (events[_nextEvent].Time > reached) return false;
            due = events[_nextEvent++];
            return true;
        }

        if (length > reached) return false;
        Rounds++;
        _nextEvent = 0;
        return true;
    }
}
