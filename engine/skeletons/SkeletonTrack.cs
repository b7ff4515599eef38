namespace Tidewarden.Engine;

/// <summary>One layer of a skeleton's motion: what plays, what waits behind it, and the fading out of what played before.</summary>
internal sealed class SkeletonTrack(int valueCount)
{
    private readonly Queue<SkeletonPlay> _queue = new();
    private readonly Vector4[] _shown = new Vector4[valueCount];
    private readonly Vector4[] _mixFrom = new Vector4[valueCount];

    // Only what this track has keyed is mixed, so that the tracks below it move on meanwhile.
    private readonly bool[] _keyed = new bool[valueCount];
    private float _mixSeconds;
    private float _mixed;
    private bool _everShown;

    public SkeletonPlay? Current { get; private set; }

    public void Start(SkeletonPlay? play, float mixSeconds)
    {
        Current?.Dropped = true;
        Current = play;
        _mixSeconds = _everShown ? mixSeconds : 0;
        _mixed = 0;
        _shown.CopyTo(_mixFrom, 0);
        foreach (SkeletonKeys keys in play?.Animation.Keys ?? []) _keyed[keys.Index] = true;
    }

    public void Enqueue(SkeletonPlay play) => _queue.Enqueue(play);

    public SkeletonPlay? Dequeue() => _queue.TryDequeue(out SkeletonPlay? next) ? next : null;

    public void DropQueue()
    {
        while (Dequeue() is { } play) play.Dropped = true;
    }

    public void Advance(float seconds)
    {
        _mixed += seconds;
        Current?.Playhead.Advance(seconds * Current.Speed);
    }

    public void Apply(SkeletonPose pose)
    {
        Vector4[] values = pose.Values;
        bool mixing = _mixed < _mixSeconds;
        if (!mixing) Array.Clear(_keyed);
        foreach (SkeletonKeys keys in Current?.Animation.Keys ?? [])
        {
            values[keys.Index] = keys.Keys.At(Current!.Time);
            _keyed[keys.Index] = true;
        }

        if (mixing)
        {
            float weight = Ease.InOutSine.At(_mixed / _mixSeconds);
            for (int i = 0; i < values.Length; i++)
                if (_keyed[i] && !pose.IsStepped(i)) values[i] = Vector4.Lerp(_mixFrom[i], values[i], weight);
        }

        values.CopyTo(_shown, 0);
        _everShown |= Current is not null && _mixed > 0;
    }
}
