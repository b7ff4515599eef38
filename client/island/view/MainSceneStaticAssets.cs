namespace Tidewarden.Client;

/// <summary>The parts of the main scene's scenery.</summary>
public sealed class MainSceneStaticAssets : Component
{
    [Bound] public Node SkyCylinder { get; private set; } = null!;

    [Bound] public Node Sea { get; private set; } = null!;

    [Bound] public Node FrontCloud { get; private set; } = null!;

    [Bound] public Node MiddleCloud { get; private set; } = null!;

    protected override void Awake() => Global.mainSceneStaticAssets = this;
}
