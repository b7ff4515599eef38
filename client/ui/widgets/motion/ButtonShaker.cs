namespace Tidewarden.Client;

/// <summary>Draws the eye to its node: a squash and stretch now and then, or a pop when it appears.</summary>
public sealed class ButtonShaker : Component
{
    private const float ShakeSeconds = 0.5f, RestSeconds = 5, PopSeconds = 0.5f;

    [Bound] public ShakeType shakeType;

    /// <summary>Seconds until the next shake; negative during one.</summary>
    [Bound] public float gap = 2;

    private Animator? _ani;

    public enum ShakeType { None, gapScaleWithRedPoint, listItemAppearScale, UIMainAppear }

    private Vector3 ScaleMin => shakeType == ShakeType.UIMainAppear ? new(0.95f, 1.1f, 1) : new(0.7f, 1.2f, 1);

    private Vector3 ScaleMax => shakeType == ShakeType.UIMainAppear ? new(1.03f, 0.9f, 1) : new(1.2f, 0.8f, 1);

    private bool Shakes => shakeType is ShakeType.gapScaleWithRedPoint or ShakeType.UIMainAppear;

    public void SetShakeType(ShakeType type)
    {
        bool shook = Shakes;
        shakeType = type;
        if (!shook || Shakes) return;
        Node.LocalScale = Vector3.One;
        _ani?.Enabled = true;
    }

    protected override void Awake() => _ani = Node.Get<Animator>();

    protected override void OnEnable()
    {
        if (shakeType != ShakeType.listItemAppearScale) return;
        Animator? animator = Node.Get<Animator>();
        animator?.Enabled = false;
        Tween.StopAll(Node);
        Node.LocalScale = new Vector3(0.5f);
        Node.ScaleTo(1, PopSeconds).Eased(Ease.OutBack).OnComplete(() => animator?.Enabled = true);
    }

    protected override void Update()
    {
        if (!Shakes) return;
        gap -= Time.Delta;
        _ani?.Enabled = false;
        // Between two shakes the scale is left to the button's own press.
        if (gap > 0) return;

        float t = -gap / ShakeSeconds;
        Node.LocalScale = Bezier.GetPoint(Vector3.One, ScaleMin, ScaleMax, Vector3.One, t);
        if (t < 1) return;
        _ani?.Enabled = true;
        gap = RestSeconds;
        _ani = null;
    }
}
