namespace Tidewarden.Client;

/// <summary>Fades the sprite beside it in and out again when its node is switched on, and then destroys the node unless told not to.</summary>
public sealed class AutoFadeOutSpriteRenderer : Component
{
    /// <summary>Both delays count from the start.</summary>
    [Bound] private float _fadeInDelay = 0.5f, _fadeOutDelay = 1;
    [Bound] private float _fadeInTime = 0.35f, _fadeOutTime = 0.5f;
    [Bound] private bool _autoDestroy = true;

    private Tween? _tweenSeq;

    protected override void OnEnable()
    {
        if (Node.Get<SpriteRenderer>() is not { } sprite) return;
        sprite.Color = Color.White.WithAlpha(0);
        _tweenSeq = Tween.Sequence().Insert(_fadeInDelay, sprite.FadeTo(1, _fadeInTime)).Insert(_fadeOutDelay, sprite.FadeTo(0, _fadeOutTime));
        if (_autoDestroy) _tweenSeq.OnComplete(() => Node.Destroy());
    }

    protected override void OnDisable() => _tweenSeq?.Stop();
}
