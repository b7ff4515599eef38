namespace Tidewarden.Client;

/// <summary>A bar that slides out beside an activity's entrance, counts, and slides back in.</summary>
public abstract class MainEntranceProgress : Component
{
    protected const float StepSeconds = 0.6f;

    private const float BackSeconds = 0.5f;

    [Bound] private Node _maskNode = null!;
    [Bound] private Node _progressAniNode = null!;

    /// <summary>The bar's place while it is hidden.</summary>
    private Vector3 _oriProgressAniNodePos;

    private Tween? _motion;

    protected override void Awake()
    {
        _oriProgressAniNodePos = _progressAniNode.LocalPosition;
        _maskNode.SetActive(false);
    }

    protected override void OnDisable()
    {
        _motion?.Stop();
        _progressAniNode.LocalPosition = _oriProgressAniNodePos;
        _maskNode.SetActive(false);
    }

    /// <summary>Brings the bar out, from wherever it is. What is added to the sequence follows.</summary>
    protected Sequence SlideOut(float seconds)
    {
        _motion?.Stop();
        _maskNode.SetActive(true);
        return Tween.Sequence().Append(_progressAniNode.MoveLocalTo(Vector3.Zero, seconds));
    }

    /// <summary>Ends the sequence with the way back.</summary>
    protected void SlideBack(Sequence motion) => _motion = motion
        .Append(_progressAniNode.MoveLocalXTo(_oriProgressAniNodePos.X, BackSeconds))
        .Call(() => _maskNode.SetActive(false))
        .For(this);
}
