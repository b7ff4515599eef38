namespace Tidewarden.Engine;

/// <summary>One playing of an animation. A routine that yields it goes on at its end (a loop's first), or when another takes its place.</summary>
public sealed class SkeletonPlay : IOperation
{
    internal Playhead Playhead;

    internal SkeletonPlay(SkeletonAnimation animation, bool loop, float speed)
    {
        Animation = animation;
        Loops = loop;
        Speed = speed;
        Playhead = new Playhead(animation.Length, loop, animation.Events);
    }

    public SkeletonAnimation Animation { get; }

    public bool Loops { get; }

    public float Speed { get; set; }

    /// <summary>Seconds into the present round. Setting it fires none of the events that are skipped.</summary>
    public float Time
    {
        get => Playhead.Time;
        set => Playhead.Seek(value);
    }

    public bool IsDone => Dropped || Playhead.Rounds > 0;

    internal bool Dropped { get; set; }
}
