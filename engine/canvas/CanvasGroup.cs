namespace Tidewarden.Engine;

/// <summary>Acts on all graphics of its branch. Opacity changes nothing for the pointer.</summary>
public sealed class CanvasGroup : Component
{
    [Bound] public float Alpha { get; set; } = 1;

    [Bound] public bool Grey { get; set; }

    /// <summary>When false, the pointer goes through the whole branch.</summary>
    [Bound] public bool CatchesPointer { get; set; } = true;
}
