namespace Tidewarden.Engine;

/// <summary>
/// The rectangle of an interface node, in points with y up. Anchors are shares of the parent's rectangle; the node stands at the
/// pivot, a share of its own. Size and position are right at once after every change.
/// </summary>
public sealed class Rect
{
    private static readonly Vector2 Middle = new(0.5f);

    private Vector2 _anchorMin = Middle;
    private Vector2 _anchorMax = Middle;
    private Vector2 _pivot = Middle;
    private Vector2 _sizeDelta = new(100);
    private Vector2 _anchoredPosition;
    private (Vector2 Goal, Tween? By) _coming;

    internal Rect(Node node)
    {
        Node = node;
        Area = new Box(-_sizeDelta / 2, _sizeDelta);
        FollowNode();
    }

    public Node Node { get; }

    /// <summary>The rectangle in the node's own space: the pivot is at 0, 0.</summary>
    public Box Area { get; private set; }

    public Vector2 AnchorMin { get => _anchorMin; set => Change(ref _anchorMin, value); }

    public Vector2 AnchorMax { get => _anchorMax; set => Change(ref _anchorMax, value); }

    /// <summary>Changing it moves the rectangle, not the node; see <see cref="SetPivotInPlace"/>.</summary>
    public Vector2 Pivot { get => _pivot; set => Change(ref _pivot, value); }

    /// <summary>
    /// The pivot's offset from the anchor. With two different anchors it counts from the point that divides them as the pivot divides the
    /// rectangle.
    /// </summary>
    public Vector2 AnchoredPosition { get => _anchoredPosition; set => Change(ref _anchoredPosition, value); }

    /// <summary>How much larger than the space between its anchors the rectangle is.</summary>
    public Vector2 SizeDelta { get => _sizeDelta; set => Change(ref _sizeDelta, value); }

    public Vector2 Size { get => Area.Size; set => SizeDelta = value - AnchorSpan; }

    public float Width { get => Area.Width; set => SizeDelta = _sizeDelta with { X = value - AnchorSpan.X }; }

    public float Height { get => Area.Height; set => SizeDelta = _sizeDelta with { Y = value - AnchorSpan.Y }; }

    /// <summary>From the lower left anchor to the lower left corner.</summary>
    public Vector2 OffsetMin { get => _anchoredPosition - _sizeDelta * _pivot; set => SetOffsets(value, OffsetMax); }

    /// <summary>From the upper right anchor to the upper right corner.</summary>
    public Vector2 OffsetMax { get => _anchoredPosition + _sizeDelta * (Vector2.One - _pivot); set => SetOffsets(OffsetMin, value); }

    /// <summary>The way in the world that it still has to go to where the pointer finds it already.</summary>
    internal Vector3 Ahead => _coming.By is { IsDone: false } && Node.Parent is { } parent
        ? Vector3.TransformNormal((_coming.Goal - _anchoredPosition).WithZ(), parent.LocalToWorld) : default;

    private Box ParentArea => Node.Parent?.Rect?.Area ?? default;

    private Vector2 AnchorSpan => ParentArea.Size * (_anchorMax - _anchorMin);

    private Vector2 AnchorPoint => ParentArea.Min + ParentArea.Size * (_anchorMin + (_anchorMax - _anchorMin) * _pivot);

    /// <summary>Sets everything with one refresh.</summary>
    public void Set(Vector2 anchorMin, Vector2 anchorMax, Vector2 pivot, Vector2 anchoredPosition, Vector2 sizeDelta)
    {
        _anchorMin = anchorMin;
        _anchorMax = anchorMax;
        _pivot = pivot;
        _anchoredPosition = anchoredPosition;
        _sizeDelta = sizeDelta;
        Refresh();
    }

    public void CopyFrom(Rect other) => Set(other._anchorMin, other._anchorMax, other._pivot, other._anchoredPosition, other._sizeDelta);

    public void SetOffsets(Vector2 min, Vector2 max) => Set(_anchorMin, _anchorMax, _pivot, min + (max - min) * _pivot, max - min);

    /// <summary>Stretches over the parent, less the margins.</summary>
    public void Fill(Edges margins = default)
    {
        (_anchorMin, _anchorMax) = (Vector2.Zero, Vector2.One);
        SetOffsets(new Vector2(margins.Left, margins.Bottom), new Vector2(-margins.Right, -margins.Top));
    }

    /// <summary>Moves the pivot and leaves the rectangle where it is.</summary>
    public void SetPivotInPlace(Vector2 pivot) => Set(_anchorMin, _anchorMax, pivot, OffsetMin + _sizeDelta * pivot, _sizeDelta);

    /// <summary>
    /// For what slides into sight. Whoever sees a panel come presses where its buttons will stand, so until the tween is over the pointer finds
    /// it there, at its anchored position to come.
    /// </summary>
    public void ComeTo(Vector2 goal, Tween by) => _coming = (goal, by);

    internal void FollowNode() => _anchoredPosition = Node.LocalPosition.XY() - AnchorPoint;

    internal void Refresh()
    {
        Node.Place(new Vector3(AnchorPoint + _anchoredPosition, Node.LocalPosition.Z));
        Vector2 size = AnchorSpan + _sizeDelta;
        var area = new Box(-size * _pivot, size);
        if (area == Area) return;
        Area = area;
        for (int i = 0; i < Node.ChildList.Count; i++) Node.ChildList[i].Rect?.Refresh();
        Layout.Invalidate(Node);
        Node.Tell(ComponentStep.RectChanged);
    }

    private void Change(ref Vector2 field, Vector2 value)
    {
        if (field == value) return;
        field = value;
        Refresh();
    }
}
