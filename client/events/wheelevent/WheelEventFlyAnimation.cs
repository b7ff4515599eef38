namespace Tidewarden.Client;

/// <summary>A point on its way from the middle of the screen to the bar, along a parabola.</summary>
public sealed class WheelEventFlyAnimation : Component
{
    private const float FlyDuration = 0.6f, HitSeconds = 0.333f;

    private static readonly Vector2 StartPos = new(0, 50);
    private static readonly Vector3 StartScale = new(1.6f);

    [Bound] private Image _iconImage = null!;

    /// <summary>Plays the hit.</summary>
    [Bound] private Animator _anim = null!;

    public void SetImage(Sprite icon) => WheelEventIcon.Set(_iconImage, icon);

    public Tween PlayFly(Node destination)
    {
        Curve scale = CurveRecord.GetCurve("WheelEventFly");
        return Tween.To(0f, 1f, FlyDuration, way =>
        {
            // Its page may still be sliding in.
            Vector2 end = Node.Parent!.ScreenToLocal(destination.ScreenPosition);

            // Straight up or down there is no parabola.
            float fall = end.X == 0 ? way : way * way;
            Node.LocalPosition = new Vector3(end.X * way, float.Lerp(StartPos.Y, end.Y, fall), 0);
            Node.LocalScale = new Vector3(scale.Evaluate(way));
        }).Eased(Ease.InSine).For(this).OnComplete(() =>
        {
            AudioPlayer.Play("WheelEventHit.mp3");
            _anim.Enabled = true;
            Tween.After(HitSeconds, () => Node.Destroy()).For(this);
        });
    }

    protected override void Awake()
    {
        Node.LocalPosition = StartPos.WithZ();
        Node.LocalScale = StartScale;
    }
}
