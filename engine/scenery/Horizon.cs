namespace Tidewarden.Engine;

/// <summary>
/// On a camera's node: bends the distant world down so that sky shows above the sea, and lays haze over it. Meshes near the focus stay
/// where they are, so marks and effects find them. A camera without one sees a flat, clear world.
/// </summary>
public sealed class Horizon : Component
{
    /// <summary>How far ahead of the camera, along the ground, the middle of the flat part lies.</summary>
    [Bound] public float Focus { get; set; }

    /// <summary>The radius of the flat part.</summary>
    [Bound] public float Flat { get; set; } = 12;

    /// <summary>Beyond it the world sinks by this times the square of the distance.</summary>
    [Bound] public float Bend { get; set; }

    /// <summary>The distances from the camera at which the haze begins and is thickest.</summary>
    [Bound] public Vector2 Haze { get; set; } = new(55, 150);

    /// <summary>Where the sky has its low colour, from 0 at the top of the picture to 1 at its foot.</summary>
    [Bound] public float SkyLine { get; set; } = 0.38f;
}
