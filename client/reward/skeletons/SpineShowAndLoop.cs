namespace Tidewarden.Client;

/// <summary>Lets the figure beside it appear and then loop, each time that it is switched on.</summary>
public sealed class SpineShowAndLoop : Component
{
    [Bound] public string show = "", loop = "";

    public void Play()
    {
        var spine = Node.Require<Skeleton>();
        spine.Play(show);
        spine.Queue(loop, loop: true);
    }

    protected override void OnEnable() => Play();
}
