namespace Tidewarden.Client;

/// <summary>A bubble that floats over one of the player's buildings and faces the camera.</summary>
public class BuildingBubbleBase : Component
{
    public const int ButtonCount = Island.BuildingCount;

    private const float Seconds = 0.3f, Lift = 0.3f;

    [Bound] private Node _tweenTrans = null!;

    private Tween? _tween;

    public virtual bool Visible { get; protected set; }

    public Vector3 TweenScale
    {
        get;
        set
        {
            field = value;
            _tweenTrans.LocalScale = value / PinchScale;
        }
    } = Vector3.One;

    /// <summary>The bubble's size is divided by this, so that far bubbles look as large as near ones.</summary>
    public float PinchScale
    {
        get;
        set
        {
            field = value;
            _tweenTrans.LocalScale = TweenScale / value;
        }
    } = 1;

    /// <summary>The building's slot.</summary>
    protected int Index { get; private set; }

    public void Init(int index) => Index = index;

    public virtual void Show(float endScale)
    {
        if (Visible || Global.selfIsland is not { } island) return;
        Vector3 damage = Island.GetDamageConfig(Global.islandData.islandId, Index);
        Node.Position = island.Node.ToWorld(damage) + Vector3.UnitY * Lift;
        float pinch = float.Lerp(1, 1.4f, Math.Min(1, Math.Abs(damage.Z) / 5));
        PinchScale = damage.Z > 0 ? 2 - pinch : pinch;
        Visible = true;
        Node.SetActive(true);
        ScaleTo(endScale);
    }

    public virtual void Hide()
    {
        if (!Visible) return;
        Visible = false;
        ScaleTo(0).OnComplete(() => Node.SetActive(false));
    }

    public virtual void TriggerGuide() { }

    protected virtual void OnAwake() { }

    protected virtual void OnBubbleEnable() { }

    protected virtual void OnBubbleDisable() { }

    protected sealed override void Awake()
    {
        OnAwake();
        TweenScale = Vector3.Zero;
        Node.SetActive(false);
    }

    protected sealed override void OnEnable() => OnBubbleEnable();

    protected sealed override void OnDisable() => OnBubbleDisable();

    protected override void LateUpdate()
    {
        if (Global.Camera?.GetCamera(GameCamera.Build).Node.Rotation is { } rotation && rotation != Node.Rotation)
            Node.Rotation = rotation;
    }

    private Tween ScaleTo(float scale)
    {
        _tween?.Stop();
        return _tween = Tween.To(TweenScale, new Vector3(scale), Seconds, value => TweenScale = value).For(this);
    }
}
