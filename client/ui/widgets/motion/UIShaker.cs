namespace Tidewarden.Client;

/// <summary>
/// Gives its node life when it is switched on: it appears with a bounce or a drop, or it squashes every few seconds for as long as
/// its last child, the red dot, shows. The node's own animator rests meanwhile.
/// </summary>
public sealed class UIShaker : Component
{
    private const float RestSeconds = 5, SquashSeconds = 0.5f, FirstBreathSeconds = 0.5f;
    private const float PopSeconds = 0.2f, AppearSeconds = 0.4f, DropSeconds = 0.3f;

    /// <summary>The inner points of the curve of an appearance.</summary>
    [Bound] public Vector2 markScale1 = new(0.25f, 2.2f), markScale2 = new(0.93f, 0.86f), markScale3 = new(0.68f, 1);
    [Bound] public ShakeType shakeType;

    [Bound] private Animator? _targetAnimator = null;

    private ShakeType _playing;
    private Vector3 _initScale;
    private Vector2? _originalPos;
    private Animator? _ani;
    private Tween? _tween;
    private bool _isPoppingIn, _isSquashing;

    // Seconds until the next squash; negative during one.
    private float _gap = RestSeconds;

    public enum ShakeType
    {
        None, gapScaleWithRedPoint, listItemAppearScale, UIMainAppear, ActiveButtonEffect, WheelEnergyText, ButtonBreathAnimation,
        listItemAppearDrop, Animation,
    }

    /// <summary>The way through an appearance, from 0 to 1.</summary>
    public float ScalePercent
    {
        get;
        set
        {
            field = value;
            float height = Bezier.GetPoint(Vector3.Zero, markScale1.WithZ(), markScale2.WithZ(), markScale3.WithZ(), Vector3.One, value).Y;
            Node.LocalScale = new Vector3((_playing == ShakeType.WheelEnergyText ? 1.2f : 1) * (height * 0.4f + 0.6f));
        }
    }

    /// <summary>The first child's way down, from 1 to 0.</summary>
    public float DropPercent
    {
        get;
        set
        {
            field = value;
            if (Node.Children is not [{ Rect: { } child }, ..]) return;
            _originalPos ??= child.AnchoredPosition;
            child.AnchoredPosition = _originalPos.Value + new Vector2(0, child.Height * CurveRecord.GetCurve("itemDrop").Evaluate(value) / 3.5f);
        }
    }

    private (Vector3 Min, Vector3 Max)? SquashPoints => _playing switch
    {
        ShakeType.gapScaleWithRedPoint or ShakeType.ButtonBreathAnimation => (new(0.7f, 1.2f, 1), new(1.2f, 0.8f, 1)),
        ShakeType.UIMainAppear => (new(0.95f, 1.1f, 1), new(1.03f, 0.9f, 1)),
        ShakeType.ActiveButtonEffect when !_isPoppingIn => (new(0.6f, 1.3f, 1), new(1.3f, 0.6f, 1)),
        _ => null,
    };

    private bool ShowsRedPoint => Node.Children is [.., var last] && last.Get<Image>() is { IsRunning: true };

    /// <summary>Takes effect when the node is next switched on.</summary>
    public void SetShakeType(ShakeType type) => shakeType = type;

    protected override void Awake()
    {
        _ani = Node.Get<Animator>();
        _initScale = Node.LocalScale;
    }

    protected override void OnEnable()
    {
        _playing = shakeType;
        if (shakeType == ShakeType.ButtonBreathAnimation)
        {
            _gap = FirstBreathSeconds;
        }
        else if (shakeType == ShakeType.ActiveButtonEffect)
        {
            PopIn();
        }
        else if (shakeType is ShakeType.listItemAppearScale or ShakeType.WheelEnergyText)
        {
            Play(0, 1, AppearSeconds, percent => ScalePercent = percent);
        }
        else if (shakeType == ShakeType.listItemAppearDrop)
        {
            Drop();
        }
        else if (shakeType == ShakeType.Animation)
        {
            RestartTarget();
        }
    }

    protected override void OnDisable() => Node.LocalScale = _initScale;

    protected override void Update()
    {
        if (SquashPoints is not var (min, max)) return;
        _gap -= Time.Delta;
        if (_gap >= 0 || Tween.AnyOn(Node) || Node.LocalScale == Vector3.Zero) return;
        if (!ShowsRedPoint && !_isSquashing)
        {
            _gap = RestSeconds;
            return;
        }

        // A dot that goes in the middle of a squash ends it, or the button would stay out of shape.
        float way = ShowsRedPoint ? -_gap / SquashSeconds : 1;
        _isSquashing = way < 1;
        _ani?.Enabled = !_isSquashing;
        Node.LocalScale = Bezier.GetPoint(Vector3.One, min, max, Vector3.One, way);
        if (!_isSquashing)
        {
            _gap = RestSeconds;
            _ani = null;
        }
    }

    private void PopIn()
    {
        Tween.StopAll(Node);
        _isPoppingIn = true;
        Node.LocalScale = new Vector3(0.5f);
        RestAnimatorDuring(Node.ScaleTo(1, PopSeconds).Eased(Ease.OutBack).OnComplete(() => _isPoppingIn = false));
    }

    private void Drop()
    {
        if (Node.Children.Count == 0) Debug.LogError("there must be a child when using drop");
        else Play(1, 0, DropSeconds, percent => DropPercent = percent);
    }

    private void RestartTarget()
    {
        _targetAnimator?.Enabled = true;
        _targetAnimator?.Replay();
    }

    private void Play(float from, float to, float seconds, Action<float> set)
    {
        set(from);
        RestAnimatorDuring(Tween.To(from, to, seconds, set).Eased(Ease.Linear).For(this));
    }

    private void RestAnimatorDuring(Tween tween)
    {
        Animator? animator = Node.Get<Animator>();
        _ani = animator;
        animator?.Enabled = false;
        _tween?.Stop();
        _tween = tween.OnComplete(() => animator?.Enabled = true);
    }
}
