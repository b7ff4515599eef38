namespace Tidewarden.Client;

/// <summary>Marks a building as one that a shield covers alone, at this scale.</summary>
public sealed class MiniShield : Component
{
    [Bound] public float scale = 1;
}
