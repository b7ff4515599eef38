namespace Tidewarden.Engine;

/// <summary>Water to the horizon, at the height of its node. Its mesh is a disc that stays under whichever camera looks at it.</summary>
public sealed class Sea : MeshRenderer
{
    /// <summary>The shallows of islands are drawn over it, and must win the depth test.</summary>
    internal const float BelowShallows = 0.1f;

    /// <summary>An island that is this far under water has no shallows left.</summary>
    internal const float SunkDepth = 2.5f;

    private static Sea? _shown;

    public Sea() => (SharedMaterial, Order) = (new Material(Surface.Sea), 3);

    /// <summary>Its height in the world; null without a sea.</summary>
    public static float? Level => _shown is { IsRunning: true } sea ? sea.Node.Position.Y : null;

    protected override void OnEnable()
    {
        base.OnEnable();
        _shown = this;
    }
}
