namespace Tidewarden.Client;

/// <summary>The shield over an island, or over one of its buildings.</summary>
public sealed class Shield : Component
{
    private const float MiniScale = 0.3f;

    /// <summary>Without a building it covers the whole island.</summary>
    public void TransformMiniShieldScale(Node? building, Vector3 position) =>
        (Node.LocalPosition, Node.LocalScale) = building is null ? (Vector3.Zero, Vector3.One) : (position, new Vector3(MiniScale));

    public Vector3 breakPosition { get; set; }

    public void TransformScale(Node? building, Vector3 position) => TransformMiniShieldScale(null, position);

    public void PlayFlicker() => Node.SetActive(true);

    public void PlayBomb() { }

    public void PlayMiniShieldBreakEffect() { }

    public void PlayMiniShieldInsetEffect() => AudioPlayer.Play("MiniShield_Island_Show.mp3");
}
