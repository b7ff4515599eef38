namespace Tidewarden.Client;

/// <summary>Puts its node back where it was made whenever it is switched off.</summary>
public sealed class AutoResetPosition : Component
{
    private Vector3 _startPos;

    protected override void Awake() => _startPos = Node.Position;

    protected override void OnDisable() => Node.Position = _startPos;
}
