namespace Tidewarden.Engine;

/// <summary>Places the active children of its node, from the top left.</summary>
public abstract class LayoutGroup : LayoutComponent, ILayoutSize
{
    private static readonly Vector2 TopLeft = new(0, 1);

    private readonly List<Node> _members = [];

    [Bound] public Edges Padding { get; set => Set(ref field, value); }

    /// <summary>Where the children stand when they need less room than there is.</summary>
    [Bound] public Alignment Align { get; set => Set(ref field, value); }

    public abstract LayoutSize Measure(Axis axis);

    internal abstract void Arrange(Axis axis);

    protected override void OnChildrenChanged() => Layout.Invalidate(Node);

    /// <summary>The list is the group's own, filled anew by every call.</summary>
    protected List<Node> FindMembers()
    {
        _members.Clear();
        for (int i = 0; i < Node.Children.Count; i++)
        {
            Node child = Node.Children[i];
            if (child.Active && !LayoutElement.IsIgnored(child)) _members.Add(child);
        }
        return _members;
    }

    protected float Room(Axis axis) => Rect.Size[(int)axis] - Margins(axis);

    protected float Margins(Axis axis) => axis == Axis.Horizontal ? Padding.Horizontal : Padding.Vertical;

    /// <summary>Where content of this size begins, from the left or top edge.</summary>
    protected float StartOf(Axis axis, float size) =>
        (axis == Axis.Horizontal ? Padding.Left : Padding.Top) + (Room(axis) - size) * Align.Share()[(int)axis];

    /// <param name="start">From the left or top edge.</param>
    protected static void Place(Node child, Axis axis, float start, float length)
    {
        Rect rect = child.EnsureRect();
        Vector2 size = rect.Size, position = rect.AnchoredPosition;
        size[(int)axis] = length;
        position[(int)axis] = axis == Axis.Horizontal ? start + length * rect.Pivot.X : -start - length * (1 - rect.Pivot.Y);
        rect.Set(TopLeft, TopLeft, rect.Pivot, position, size);
    }
}
