namespace Tidewarden.Client;

/// <summary>Has its node, or the emission of its particles, on in some views and off in all others.</summary>
public sealed class EnableByCameraStatus : Component
{
    [Bound] private ChargedType _chargedType = ChargedType.Node;
    [Bound] private List<CameraStatus> _visibleStatusList = [];

    private readonly Listeners _listeners = new();

    public enum ChargedType { Node, Emission }

    protected override void Awake() => _listeners.On<CameraStatus>(EventNames.CameraStatus, OnCameraStatus);

    protected override void OnDestroy() => _listeners.Clear();

    private void OnCameraStatus(CameraStatus status)
    {
        bool on = _visibleStatusList.Contains(status);
        if (_chargedType == ChargedType.Node) Node.SetActive(on);
        else Node.Get<Particles>()?.Emitting = on;
    }
}
