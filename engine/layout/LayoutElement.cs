namespace Tidewarden.Engine;

/// <summary>
/// Tells the group above what size this node wants, over what its picture, text or own group say. A negative value says
/// nothing.
/// </summary>
public sealed class LayoutElement : LayoutComponent, ILayoutSize
{
    /// <summary>The group leaves the node alone: a background, a badge.</summary>
    [Bound] public bool Ignore { get; set => Set(ref field, value); }

    [Bound] public float MinWidth { get; set => Set(ref field, value); } = -1;
    [Bound] public float MinHeight { get; set => Set(ref field, value); } = -1;
    [Bound] public float PreferredWidth { get; set => Set(ref field, value); } = -1;
    [Bound] public float PreferredHeight { get; set => Set(ref field, value); } = -1;
    [Bound] public float FlexibleWidth { get; set => Set(ref field, value); } = -1;
    [Bound] public float FlexibleHeight { get; set => Set(ref field, value); } = -1;
    [Bound] public int LayoutPriority { get; set => Set(ref field, value); } = 1;

    public LayoutSize Measure(Axis axis) => axis == Axis.Horizontal
        ? new LayoutSize(MinWidth, PreferredWidth, FlexibleWidth)
        : new LayoutSize(MinHeight, PreferredHeight, FlexibleHeight);

    /// <summary>Whether the group above leaves the node alone.</summary>
    internal static bool IsIgnored(Node node) => node.Get<LayoutElement>() is { Enabled: true, Ignore: true };

    internal bool HasWish(Axis axis) => Measure(axis) is { Min: >= 0 } or { Preferred: >= 0 } or { Flexible: >= 0 };
}
