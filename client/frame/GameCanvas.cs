namespace Tidewarden.Client;

/// <summary>The root of the main scene's interface.</summary>
public sealed class GameCanvas : Component
{
    protected override void Awake() => Global.Canvas = this;
}
