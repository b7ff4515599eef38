namespace Tidewarden.Client;

/// <summary>A whale that surfaces, swims to a place of its area, and dives. Its picture faces left.</summary>
public sealed class UIMapAerialViewWhale : Component
{
    private const float PointsASecond = 50;

    [Bound] private Skeleton _spineAnimation = null!;
    [Bound] private Rect _rectForShow = null!;
    [Bound] private float _delaySeconds = 0;
    [Bound] private Vector2 _targetPosition;

    protected override void Awake()
    {
        _spineAnimation.Node.SetActive(false);
        _spineAnimation.Fired += OnAnimationEvent;
    }

    // Not only at its start: its page may be switched off before the whale has shown.
    protected override void OnEnable() => Run(Utils.DelayInvoke(() => _spineAnimation.Node.SetActive(true), _delaySeconds));

    private void OnAnimationEvent(MotionEvent fired)
    {
        Rect whale = _spineAnimation.Rect;
        if (fired.Name == "Show")
            whale.SlideTo(_targetPosition, Vector2.Distance(_targetPosition, whale.AnchoredPosition) / PointsASecond);
        if (fired.Name != "Hide") return;

        var share = new Vector2(Chance.Show.Value - 0.5f, Chance.Show.Value - 0.5f);
        _targetPosition = _rectForShow.AnchoredPosition + share * _rectForShow.SizeDelta;
        whale.Node.LocalEuler = new Vector3(0, _targetPosition.X < whale.AnchoredPosition.X ? 0 : 180, 0);
    }
}
