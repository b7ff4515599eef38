namespace Tidewarden.Client;

/// <summary>
/// The content of a list's scroll view, as three children: the live rows, and a spacer before and behind them that stands for all
/// the others. Places are counted from the top, or from the left.
/// </summary>
internal sealed class VirtualListContent
{
    private readonly ScrollView _scroll;
    private readonly LinearLayout _group;
    private readonly LayoutElement _front, _list, _behind;

    public VirtualListContent(ScrollView scroll, LinearLayout group)
    {
        _scroll = scroll;
        _group = group;
        Spacing = group.Spacing;
        IsVertical = group.Along == Axis.Vertical;
        _front = AddChild("Front", IsVertical ? new Vector2(0.5f, 0) : new Vector2(1, 0.5f));
        _list = AddChild("InnerList", new Vector2(0.5f));
        _behind = AddChild("Behind", IsVertical ? new Vector2(0.5f, 1) : new Vector2(0, 0.5f));

        LinearLayout inner = IsVertical ? Rows.Add<VerticalLayout>() : Rows.Add<HorizontalLayout>();
        inner.Spacing = Spacing;
        inner.Align = group.Align;
        inner.ExpandWidth = group.ExpandWidth;
        inner.ExpandHeight = group.ExpandHeight;
        group.Spacing = 0;
        SizeToContent fitter = group.Node.GetOrAdd<SizeToContent>();
        fitter.Width = !IsVertical;
        fitter.Height = IsVertical;
        FitAcross();
        Set(0, 0, 0);
    }

    public bool IsVertical { get; }

    public float Spacing { get; }

    public Node Rows => _list.Node;

    // Doubles: far down a long list, a float that is added to at every row would drift by whole points.
    public double Front { get; private set; }
    public double List { get; private set; }
    public double Behind { get; private set; }

    /// <summary>Where the first live row begins.</summary>
    public double RowsStart => PaddingFront + Front;

    public double RowsEnd => RowsStart + List;

    public float PaddingFront => IsVertical ? _group.Padding.Top : _group.Padding.Left;

    public float ViewLength => IsVertical ? View.Height : View.Width;

    /// <summary>How far it can be scrolled; not above 0 when everything fits.</summary>
    public double Travel => Front + List + Behind + (IsVertical ? _group.Padding.Vertical : _group.Padding.Horizontal) - ViewLength;

    /// <summary>0 at the start and 1 at the end.</summary>
    public double Position => Math.Clamp(IsVertical ? 1.0 - _scroll.VerticalPosition : _scroll.HorizontalPosition, 0, 1);

    /// <summary>Where the view begins.</summary>
    public double Offset => IsVertical
        ? (double)_group.Node.LocalPosition.Y + _group.Rect.Area.Top - View.Top
        : (double)View.Left - _group.Node.LocalPosition.X - _group.Rect.Area.Left;

    private Box View => _scroll.Viewport.EnsureRect().Area;

    public void Set(double front, double list, double behind)
    {
        Front = Math.Max(0, front);
        List = Math.Max(0, list);
        Behind = Math.Max(0, behind);
        SetLength(_front, Front);
        SetLength(_list, List);
        SetLength(_behind, Behind);
    }

    public void Grow(double front = 0, double list = 0, double behind = 0) => Set(Front + front, List + list, Behind + behind);

    public void FitAcross()
    {
        foreach (LayoutElement child in (ReadOnlySpan<LayoutElement>)[_front, _list, _behind])
        {
            if (IsVertical) child.PreferredWidth = View.Width - _group.Padding.Horizontal;
            else child.PreferredHeight = View.Height - _group.Padding.Vertical;
        }
    }

    /// <summary>Lets the view begin there, and a drag or glide go on from there.</summary>
    public void MoveViewTo(double offset)
    {
        Layout.Run();
        float by = (float)(offset - Offset);
        _scroll.Nudge(IsVertical ? new Vector2(0, by) : new Vector2(-by, 0));
    }

    private LayoutElement AddChild(string name, Vector2 pivot)
    {
        var child = new Node(name, _group.Node);
        child.EnsureRect().Pivot = pivot;
        return child.Add<LayoutElement>(element => element.LayoutPriority = 0);
    }

    private void SetLength(LayoutElement child, double length)
    {
        if (IsVertical) child.PreferredHeight = (float)length;
        else child.PreferredWidth = (float)length;
    }
}
