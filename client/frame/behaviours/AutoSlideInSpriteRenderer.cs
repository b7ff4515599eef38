namespace Tidewarden.Client;

/// <summary>Slides the sprite on its node in, and out again, when it is switched on. Both delays count from that moment.</summary>
public sealed class AutoSlideInSpriteRenderer : Component
{
    /// <summary>In the world; the two other places are in the parent's space.</summary>
    [Bound] private Vector3 _startPos = default;
    [Bound] private Vector3 _slideInPos = default, _slideOutPos = default;
    [Bound] private float _slideInDelay = 0.5f, _slideInTime = 0.35f;
    [Bound] private float _slideOutDelay = 1, _slideOutTime = 0.5f;
    [Bound] private bool _slideOut = true;
    [Bound] private bool _autoDestroy = true;

    private Sequence? _tweenSeq;

    protected override void OnEnable()
    {
        if (Node.Get<SpriteRenderer>() is null) return;
        Node.Position = _startPos;
        _tweenSeq = Tween.Sequence().Insert(_slideInDelay, Node.MoveLocalTo(_slideInPos, _slideInTime));
        if (_slideOut) _tweenSeq.Insert(_slideOutDelay, Node.MoveLocalTo(_slideOutPos, _slideOutTime));
        if (_autoDestroy) _tweenSeq.OnComplete(() => Node.Destroy());
    }

    protected override void OnDisable() => _tweenSeq?.Stop();
}
