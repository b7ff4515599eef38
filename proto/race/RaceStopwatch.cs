namespace Tidewarden.Wire;

/// <summary>Whole milliseconds of a clock that a test may step. It reads 0 until it is started.</summary>
public sealed class RaceStopwatch(TimeProvider clock)
{
    private long _startedAt;
    private bool _isRunning;

    public long ElapsedMilliseconds => _isRunning ? clock.GetElapsedTime(_startedAt).Ticks / TimeSpan.TicksPerMillisecond : 0;

    public void Start()
    {
        if (!_isRunning)
        {
            _startedAt = clock.GetTimestamp();
            _isRunning = true;
        }
    }
}
