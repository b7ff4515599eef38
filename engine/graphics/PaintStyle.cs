namespace Tidewarden.Engine;

/// <summary>How quads are painted.</summary>
public readonly record struct PaintStyle
{
    /// <summary>Adds light instead of covering.</summary>
    public bool Additive { get; init; }

    public bool Grey { get; init; }

    /// <summary>Hidden by solid things that are nearer to the camera.</summary>
    public bool DepthTest { get; init; }

    /// <summary>In pixels of the target; null for all that the camera sees.</summary>
    internal Box? Scissor { get; init; }

    /// <summary>The innermost mask that a scissor cannot cut.</summary>
    internal Mask? Shape { get; init; }
}
