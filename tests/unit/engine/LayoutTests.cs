namespace Tidewarden.UnitTests;

public sealed class LayoutTests : WorldTest
{
    private static Node Sized(Node? parent, float width, float height)
    {
        var node = new Node("Box", parent);
        node.EnsureRect().Size = new Vector2(width, height);
        return node;
    }

    /// <summary>From the parent's top left corner, y down.</summary>
    private static Box PlaceOf(Node node)
    {
        Box area = node.Rect!.Area, parent = node.Parent!.Rect!.Area;
        return new Box(node.LocalPosition.X + area.Left - parent.Left, parent.Top - node.LocalPosition.Y - area.Top, area.Width, area.Height);
    }

    [Theory]
    [InlineData(Alignment.TopLeft, 10, 5)]
    [InlineData(Alignment.Center, 96, 35)]
    [InlineData(Alignment.BottomRight, 182, 65)]
    public void A_row_keeps_its_childrens_sizes_and_aligns_them(Alignment align, float x, float y)
    {
        Node row = Sized(null, 300, 100);
        row.Add<HorizontalLayout>(group =>
        {
            group.Align = align;
            group.Spacing = 8;
            group.Padding = new Edges(10, 5, 10, 5);
        });
        Node first = Sized(row, 40, 30), second = Sized(row, 60, 30);
        second.Rect!.Pivot = Vector2.One;
        World.Step();
        Assert.Equal(new Box(x, y, 40, 30), PlaceOf(first));
        Assert.Equal(new Box(x + 48, y, 60, 30), PlaceOf(second));
    }

    [Theory]
    [InlineData(400, 150, 250)] // spare room goes by flexibility
    [InlineData(150, 75, 75)] // lacking room is taken between preferred and least
    [InlineData(60, 50, 50)]
    public void Room_is_shared_by_wishes(float room, float first, float second)
    {
        Node row = Sized(null, room, 50);
        row.Add<HorizontalLayout>();
        foreach (int flexible in new[] { 1, 3 })
            Sized(row, 1, 1).Add<LayoutElement>(wish =>
            {
                wish.MinWidth = 50;
                wish.PreferredWidth = 100;
                wish.FlexibleWidth = flexible;
            });
        World.Step();
        Assert.Equal([first, second], row.Children.Select(child => child.Rect!.Width));
    }

    [Fact]
    public void A_list_follows_every_kind_of_change_within_the_frame()
    {
        Node list = Sized(null, 200, 0);
        var group = list.Add<VerticalLayout>();
        list.Add<SizeToContent>().Height = true;
        Node inner = Sized(list, 200, 0), last = Sized(list, 200, 10);
        inner.Add<VerticalLayout>();
        inner.Add<SizeToContent>().Height = true;
        Node row = Sized(inner, 200, 30);

        (Action Change, float Height)[] steps =
        [
            (() => { }, 40),
            (() => row.Rect!.Height = 50, 60),
            (() => group.Spacing = 4, 64),
            (() => Sized(inner, 200, 6), 70),
            (() => row.Add<LayoutElement>().PreferredHeight = 20, 40),
            (() => row.Get<LayoutElement>()!.Ignore = true, 20),
            (() => last.SetActive(false), 6),
            (inner.DestroyNow, 0),
        ];
        foreach ((Action change, float height) in steps)
        {
            change();
            World.Step();
            Assert.Equal(height, list.Rect!.Height);
        }
    }

    [Theory]
    [InlineData(0, 0, false, 110, 60, 110)] // three fit
    [InlineData(0, 0, true, 165, 60, 110)]
    [InlineData(2, 0, false, 55, 120, 170)]
    [InlineData(0, 2, false, 220, 0, 110)]
    public void A_grid_places_its_fifth_cell(int columns, int rows, bool alignLastRow, float x, float y, float height)
    {
        Node grid = Sized(null, 320, 300);
        grid.Add<GridLayout>(group =>
        {
            group.CellSize = new Vector2(100, 50);
            group.Spacing = new Vector2(10);
            group.Align = Alignment.Top;
            group.Columns = columns;
            group.Rows = rows;
            group.AlignLastRow = alignLastRow;
        });
        for (int i = 0; i < 5; i++) Sized(grid, 1, 1);
        Layout.RebuildNow(grid);
        Assert.Equal(new Box(x, y, 100, 50), PlaceOf(grid.Children[4]));
        Assert.Equal(height, Layout.PreferredHeight(grid));
    }

    [Fact]
    public void Nothing_is_measured_at_rest_or_when_a_group_only_moves()
    {
        Node list = Sized(null, 200, 200);
        list.Add<VerticalLayout>().ExpandWidth = true;
        var counter = Sized(list, 10, 10).Add<Counter>();
        World.Step();
        Assert.Equal(200, counter.Rect.Width);

        counter.Count = 0;
        list.Rect!.AnchoredPosition = new Vector2(0, 30);
        World.StepFrames(3);
        Assert.Equal(0, counter.Count);
    }

    private sealed class Counter : Component, ILayoutSize
    {
        public int Count { get; set; }

        public LayoutSize Measure(Axis axis)
        {
            Count++;
            return new LayoutSize(0, 0);
        }
    }
}
