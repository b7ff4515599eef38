namespace Tidewarden.Client;

/// <summary>The moods of the snowball in the pouch.</summary>
public sealed class BirdAnimation : Component
{
    private const string Idle = "daiji", IdleBeforeHop = "daiji2", Hop = "tiao";

    [Bound] private Skeleton skeleton = null!;

    public void OnLoad() => Keep(IdleBeforeHop);

    public void Rebound() => Keep(Hop);

    protected override void OnEnable() => skeleton.Completed += OnCompleted;

    protected override void OnDisable() => skeleton.Completed -= OnCompleted;

    private void OnCompleted(SkeletonPlay play)
    {
        if (play.Animation.Name == Hop) skeleton.Play(Idle, loop: true);
    }

    private void Keep(string animation)
    {
        if (skeleton.Current()?.Animation.Name != animation) skeleton.Play(animation, loop: true);
    }
}
