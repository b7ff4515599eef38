namespace Tidewarden.Client;

/// <summary>Spins a head picture in and out.</summary>
public sealed class HeadAnimation : Component
{
    private const float ShowSeconds = 0.5f, HideSeconds = 0.3f, HiddenScale = 0.1f;

    /// <summary>In turns.</summary>
    [Bound] public float hideRotation = 0.25f;

    [Bound] private bool _visible;

    private Vector3? _showScale;

    /// <summary>In turns.</summary>
    public float rotation
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Node.LocalEuler = new Vector3(0, 0, 360 * value);
        }
    }

    private Vector3 ShowScale => _showScale ??= Node.LocalScale;

    public void Show(float delay = 0)
    {
        if (_visible) return;
        _visible = true;
        Node.SetActive(true);
        rotation = hideRotation;
        Spin(ShowScale, 0, ShowSeconds).Delayed(delay);
    }

    public void Hide()
    {
        if (!_visible) return;
        _visible = false;
        Spin(ShowScale * HiddenScale, hideRotation, HideSeconds).OnComplete(() => Node.SetActive(false));
    }

    protected override void Awake()
    {
        Node.LocalScale = ShowScale * (_visible ? 1 : HiddenScale);
        rotation = _visible ? 0 : hideRotation;
        Node.SetActive(_visible);
    }

    private Tween Spin(Vector3 scale, float turns, float seconds)
    {
        Tween.StopAll(Node);
        Node.LocalScale = Vector3.Zero;
        return Tween.Sequence().Append(Node.ScaleTo(scale, seconds)).Join(Tween.To(rotation, turns, seconds, value => rotation = value)).For(Node);
    }
}
