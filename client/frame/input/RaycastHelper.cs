namespace Tidewarden.Client;

/// <summary>Makes a thing in the scene tappable, by the <see cref="PointerShape"/> on its node, while the game takes input there.</summary>
public sealed class RaycastHelper : Component
{
    private const float Reach = 100;

    [Bound] private RaycastLayout _layer = RaycastLayout.Conetent;

    /// <summary>Not through what catches the pointer on the layer "UI".</summary>
    [Bound] private bool _blockByUI = false;

    /// <summary>Not through any part of an interface, on whatever layer.</summary>
    [Bound] private bool _blockByAll = false;

    public enum RaycastLayout
    {
        Conetent,

        /// <summary>Also answers while a pop-up covers the content.</summary>
        Popup,
    }

    public Action? OnClick { get; set; }

    private bool TakesInput =>
        GameStateMgr.Instance is { InputEnabled.Value: true } states && (states.ContentEnabled || _layer == RaycastLayout.Popup);

    protected override void OnEnable() => Gestures.Tapped += OnTap;

    protected override void OnDisable() => Gestures.Tapped -= OnTap;

    protected override void OnDestroy() => OnClick = null;

    private void OnTap(Gesture tap)
    {
        if (OnClick is null || !TakesInput || (Global.Camera?.CameraComponent ?? Camera.Main) is not { } camera) return;
        if (PointerShape.Cast(camera.ScreenRay(tap.Position), camera.Mask, Reach)?.Node != Node) return;
        if (!PointerCast.All(tap.Position).Exists(Blocks)) OnClick();
    }

    private bool Blocks(PointerHit hit) => _blockByUI && hit.Node.Layer == Layers.Of("UI") || _blockByAll && hit.Node.Get<Graphic>() is not null;
}
