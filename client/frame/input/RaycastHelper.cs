namespace Tidewarden.Client;

/// <summary>Makes a thing in the scene tappable, by the <see cref="PointerShape"/> on its node, while the game takes input there.</summary>
public sealed class RaycastHelper : Component
{
    private const float Reach = 100;

    [Bound] private RaycastLayout _layer = RaycastLayout.Conetent;

    /// <summary>Whether taps are stopped by what catches the pointer on the layer "UI".</summary>
    [Bound] private bool _blockByUI = false;

    /// <summary>Whether taps are stopped by any part of an interface, on whatever layer.</summary>
    [Bound] private bool _blockByAll = false;

    public enum RaycastLayout
    {
        Conetent,

        /// <summary>Also answers while a pop-up covers the content.</summary>
        Popup,
    }

    /// <summary>The finger came down here, and not on something above that its tap has closed.</summary>
    private bool _isAimedAt;

    public Action? OnClick { get; set; }

    private bool TakesInput =>
        GameStateMgr.Instance is { InputEnabled.Value: true } states && (states.PagesEnabled || _layer == RaycastLayout.Popup);

    protected override void OnEnable() => Gestures.Tapped += OnTap;

    protected override void OnDisable()
    {
        Gestures.Tapped -= OnTap;
        _isAimedAt = false;
    }

    protected override void Update()
    {
        if (Input.PointerPressed) _isAimedAt = !PointerDispatch.IsStray && IsAt(Input.PointerPosition);
    }

    protected override void OnDestroy() => OnClick = null;

    private void OnTap(Gesture tap)
    {
        if (_isAimedAt && IsAt(tap.Position)) OnClick?.Invoke();
    }

    private bool IsAt(Vector2 place) =>
        TakesInput && (Global.Camera?.CameraComponent ?? Camera.Main) is { } camera
        && PointerShape.Cast(camera.ScreenRay(place), camera.Mask, Reach)?.Node == Node
        && !PointerCast.All(place).Exists(Blocks);

    private bool Blocks(PointerHit hit) =>
        (_blockByUI && hit.Node.Layer == Layers.Of("UI"))
        || (_blockByAll && hit.Node.Get<Graphic>() is not null);
}
