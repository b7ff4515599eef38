namespace Tidewarden.Client;

/// <summary>Turns its node clockwise for as long as it is on.</summary>
public sealed class DoRotate : Component
{
    /// <summary>Seconds a turn.</summary>
    [Bound] private float _rotateDuration = 2;

    protected override void OnEnable() => Node.RotateBy(new Vector3(0, 0, -360), _rotateDuration).Eased(Ease.Linear).Endless();

    protected override void OnDisable() => Tween.StopAll(Node);
}
