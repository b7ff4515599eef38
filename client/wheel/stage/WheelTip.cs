namespace Tidewarden.Client;

/// <summary>A place on the wheel's body that explains itself when it is tapped.</summary>
public sealed class WheelTip : Component
{
    [Bound] private Button3D _button = null!;
    [Bound] private RaycastHelper _tap = null!;
    [Bound] private TapShowItem _bubble = null!;

    /// <summary>While it is not allowed, it takes no taps, and a bubble that stands goes at once.</summary>
    public void Allow(bool active)
    {
        _button.Enabled = active;
        if (!active) _bubble.HideImmediately();
    }

    protected override void Awake()
    {
        _tap.OnClick = _button.HandleClick;
        _button.OnClick += () => _bubble.Show();
    }
}
