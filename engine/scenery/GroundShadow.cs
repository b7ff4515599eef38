namespace Tidewarden.Engine;

/// <summary>The shadow that a standing thing throws on the <see cref="GroundMap"/> beside it, while the thing is switched on.</summary>
public sealed class GroundShadow : Component
{
    private static readonly List<GroundShadow> Running = [];

    [Bound] public GroundPatch Patch { get; set; } = null!;

    internal static void Gather(Node below, List<GroundPatch> into)
    {
        foreach (GroundShadow shadow in Running)
            if (shadow.Node.IsBelow(below)) into.Add(shadow.Patch);
    }

    protected override void OnEnable() => Running.Add(this);

    protected override void OnDisable() => Running.Remove(this);
}
