namespace Tidewarden.Engine;

/// <summary>A clip's track together with what it moves.</summary>
internal sealed class BoundTrack(ClipTrack track, Channel channel)
{
    private Vector4 _start;

    public void RememberStart() => _start = channel.Get();

    /// <param name="weight">Below 1 while it blends in from what was there.</param>
    public void Show(float time, float weight)
    {
        Vector4 value = track.At(time);
        if (weight < 1 && !track.Stepped) value = channel.Mix(_start, value, weight);
        channel.Show(track.Merge(channel.Get(), value));
    }
}
