namespace Tidewarden.Client;

/// <summary>Bounces its node when a swarm of icons arrives there. The bounce is the first state of the animator beside it.</summary>
public sealed class EntranceShakerWithCollectEffect : Component
{
    private Animator? _anim;
    private Vector3 _scale;

    public void Shake()
    {
        Node.LocalScale = _scale;
        _anim?.Enabled = true;
        _anim?.Replay();
    }

    protected override void Awake() => (_anim, _scale) = (Node.Get<Animator>(), Node.LocalScale);
}
