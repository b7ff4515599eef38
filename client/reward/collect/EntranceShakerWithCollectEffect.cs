namespace Tidewarden.Client;

/// <summary>Bounces its node when a swarm of icons arrives there. The bounce is the first state of the animator beside it.</summary>
public sealed class EntranceShakerWithCollectEffect : Component
{
    private const int BounceFrames = 23;

    private Animator? _anim;
    private Vector3 _scale;

    public void Shake()
    {
        if (!Node.ActiveInTree) return;
        StopRoutines();
        Run(Bounce());
    }

    protected override void Awake()
    {
        _anim = Node.Get<Animator>();
        _scale = Node.LocalScale;
        _anim?.Enabled = false;
    }

    private IEnumerator Bounce()
    {
        _anim?.Enabled = true;
        _anim?.Replay();
        try
        {
            yield return Wait.Frames(BounceFrames);
        }
        finally
        {
            _anim?.Enabled = false;
            Node.LocalScale = _scale;
        }
    }
}
