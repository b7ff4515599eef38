namespace Tidewarden.Client;

/// <summary>Keeps an effect that hangs on an island from rising above the island's resting height.</summary>
public sealed class IslandEffectLimiter : Component
{
    /// <summary>Set by each island as it is made.</summary>
    public static float positionY { get; set; }

    private Vector3 _localPosition;

    protected override void Awake() => _localPosition = Node.LocalPosition;

    protected override void LateUpdate()
    {
        if (Node.Position.Y <= positionY && Node.LocalPosition.Y >= _localPosition.Y) Node.LocalPosition = _localPosition;
        else Node.Position = Node.Position with { Y = positionY };
    }
}
