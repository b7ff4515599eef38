namespace Tidewarden.Client;

/// <summary>Keeps its node facing forward, with its tilt, however its parent turns.</summary>
public sealed class LookAtTheTarget : Component
{
    protected override void Update() => Node.Euler = Node.Euler with { Y = 0 };
}
