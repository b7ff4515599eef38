namespace Tidewarden.Client;

/// <summary>A state of the battle that ends by itself, counted in whole seconds. Its sound goes on for as long.</summary>
internal sealed class DungeonCountdown(string sound)
{
    private readonly LoopSound _sound = new(sound);
    private double _over;
    private long _total;

    public bool IsSet => _over > 0;

    public int Remaining { get; private set; }

    /// <summary>The part of the time that is left, from 1 down to 0.</summary>
    public float Share => _total > 0 ? Maths.Clamp01((float)((_over - Time.ExactNow) / _total)) : 0;

    public void Start(long seconds)
    {
        _over = Math.Floor(Time.ExactNow) + seconds;
        _total = seconds;
        Step();
    }

    public void StartSound() => _sound.Start();

    /// <returns>Whether it still runs.</returns>
    public bool Step()
    {
        Remaining = (int)Math.Max(0, _over - Math.Ceiling(Time.ExactNow));
        return Time.ExactNow < _over;
    }

    public void Stop()
    {
        _over = 0;
        _total = 0;
        Remaining = 0;
        _sound.Stop();
    }
}
