namespace Tidewarden.UnitTests;

public sealed class VirtualListTests : InterfaceTest
{
    private const float ViewLength = 500, Spacing = 10, PaddingFront = 20;

    private readonly List<int> _requested = [], _released = [];

    [Fact]
    public void Fills_one_row_a_tick_until_two_rows_beyond_the_view()
    {
        VirtualList list = List(100);
        for (int frame = 0; frame < 20; frame++)
        {
            int before = _requested.Count;
            World.Step();
            Assert.InRange(_requested.Count - before, 0, 1);
        }

        Assert.Equal([0, 1, 2, 3, 4, 5, 6], _requested);
        Assert.Equal((0, 700, 9300), Sums(list));
        Assert.Equal(["Front", "InnerList", "Behind"], list.scrollRect.Content!.Children.Where(child => child.Active).Select(child => child.Name));
        Assert.Equal([20, 120, 220], list.Items.Take(3).Select(item => StartOf(list, item.Index)));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Ten_thousand_uneven_rows_scroll_without_gaps_jumps_or_garbage(bool horizontal)
    {
        VirtualList list = List(10_000, horizontal, length: index => 60 + index * 7 % 5 * 25);
        Settle();
        list.scrollRect.HorizontalPosition = 0.6f;
        list.scrollRect.VerticalPosition = 0.4f;
        Settle();
        Assert.InRange(list.Items[0].Index, 5980, 6010);

        // Backwards first: there every new row has another size than was guessed, and lies before the view.
        foreach (float step in (float[])[-40, 40])
        {
            for (int frame = 0; frame < 300; frame++)
            {
                int watched = list.Items.First(item => StartOf(list, item.Index) > 0).Index;
                float before = StartOf(list, watched);
                Scroll(list, step);
                Assert.Equal(before - step, StartOf(list, watched), 0.3f);
                Assert.InRange(list.Items.Count, 1, 19);
                Assert.True(StartOf(list, list.Items[0].Index) <= 0 && StartOf(list, list.Items[^1].Index) + list.Items[^1].Size >= ViewLength);
            }
        }
        Assert.Equal(Enumerable.Range(list.Items[0].Index, 19), list.Items.Select(item => item.Index));
        Assert.Equal(20, list.Items[0].Node.Parent!.Children.Count);

        _requested.Capacity = _released.Capacity = 10_000;
        Assert.Equal(0, Garbage.Of(() =>
        {
            for (int frame = 0; frame < 200; frame++) Scroll(list, 40);
        }));
    }

    [Fact]
    public void Rows_stay_under_the_finger_while_others_are_measured_above()
    {
        VirtualList list = List(1000, length: _ => 150);
        Settle();
        list.scrollRect.VerticalPosition = 0.5f;
        Settle();
        Drag(new Vector2(320, 340), new Vector2(0, -20), release: false);
        int watched = list.Items[^1].Index;
        float before = StartOf(list, watched);
        for (int i = 1; i <= 15; i++) Finger(new Vector2(320, 320 - i * 20));
        Assert.Equal(before + 300, StartOf(list, watched), 0.3f);
    }

    [Fact]
    public void A_jump_releases_all_and_begins_at_the_row_under_the_view()
    {
        VirtualList list = List(100);
        Settle();
        _requested.Clear();
        list.scrollRect.VerticalPosition = 0;
        Settle();
        Assert.Equal([0, 1, 2, 3, 4, 5, 6], _released);
        Assert.Equal([95, 94, 93, 96, 97, 98, 99], _requested);
        Assert.Equal((9300, 700, 0), Sums(list));
    }

    [Fact]
    public void Fills_from_the_bottom_and_stays_there_as_rows_turn_out_larger()
    {
        VirtualList list = List(50, length: _ => 200);
        list.AllowReverseRequest = true;
        list.OnInited = () => list.scrollRect.VerticalPosition = 0;
        Settle();
        Assert.Equal([49, 48, 47], _requested.Take(3));
        Assert.Equal(ViewLength - 30 - 210, StartOf(list, 49), 0.1f);
    }

    [Fact]
    public void A_rebuild_keeps_the_position_and_an_append_keeps_the_rows()
    {
        VirtualList list = List(100);
        Settle();
        Scroll(list, 3000);
        Settle();
        list.Rebuild(200);
        Assert.Empty(list.Items);
        Settle();
        Assert.Equal(20, StartOf(list, 30));

        _released.Clear();
        list.GetItemSize = _ => 1;
        list.AddItems(5);
        list.AddItems(-2);
        Settle();
        Assert.Equal((205, 20_500), (list.ItemCount, Total(list)));
        Assert.Empty(_released);

        list.Rebuild(-3);
        Settle();
        Assert.Equal(0, list.ItemCount);
        Assert.Empty(list.Items);
        Assert.Equal(0, Total(list));
    }

    [Fact]
    public void A_rebuild_leaves_no_frame_without_the_rows_in_view()
    {
        VirtualList list = List(100);
        Settle();
        Scroll(list, 3000);
        Settle();
        list.Rebuild(60);
        World.Step();
        Assert.Equal(20, StartOf(list, 30));
        Assert.True(StartOf(list, list.Items[^1].Index) + list.Items[^1].Size >= ViewLength);
    }

    [Fact]
    public void A_row_that_grows_pushes_the_rows_after_it_unless_it_lies_before_the_view()
    {
        VirtualList list = List(100);
        Settle();
        Scroll(list, 250);
        Settle();
        list.Items[0].Rect.Height += 40;
        list.NotifyItemSizeChanged(0);
        World.Step();
        Assert.Equal((70, 10_040), (StartOf(list, 3), Total(list)));

        list.NotifyItemSizeChanging(3, isChanging: true);
        list.Items[3].Rect.ResizeTo(new Vector2(300, 290), 0.2f);
        Settle();
        Assert.Equal(70, StartOf(list, 3));
        Assert.Equal(370, StartOf(list, 4));
        Assert.Equal(10_240, Total(list));

        list.NotifyItemSizeChanging(3, isChanging: false);
        list.Items[3].Node.Add<LayoutElement>().PreferredHeight = 90;
        Settle();
        Assert.Equal(10_240, Total(list));
        list.NotifyItemSizeChanged(list.Items[3].Node);
        Assert.Equal(10_040, Total(list));
    }

    [Fact]
    public void Each_kind_of_row_has_its_own_pool()
    {
        VirtualList list = List(300, rows: "Content/Row, Content/Heading");
        list.GetItemPrefabIndex = index => index % 3 == 0 ? 1 : 0;
        Settle();
        for (int frame = 0; frame < 200; frame++) Scroll(list, 30);
        Assert.All(list.Items, item => Assert.Equal((item.Index % 3 == 0 ? 50 : 100, $"{item.Index}"), ((int)item.Size, item.Node.Name)));
        Assert.InRange(list.Items[0].Node.Parent!.Children.Count, 20, 22);
    }

    [Fact]
    public void A_larger_view_gets_more_and_wider_rows()
    {
        VirtualList list = List(100);
        Settle();
        list.Rect.Size = new Vector2(600, 900);
        Settle();
        Assert.Equal((11, 600), (list.Items.Count, list.Items[0].Rect.Width));
    }

    [Fact]
    public void The_owner_may_append_or_rebuild_while_it_fills_a_row()
    {
        VirtualList list = List(2);
        list.OnRequestItem = item =>
        {
            if (list.ItemCount == 2 && item.Index == 1) list.AddItems(2);
            else if (item.Index == 3) list.Rebuild(3);
        };
        Settle();
        Assert.Equal([0, 1, 2], list.Items.Select(item => item.Index));
        Assert.Equal((0, 300, 0), Sums(list));
        Assert.Equal(3, list.Items[0].Node.Parent!.Children.Count(row => row.Active));
    }

    [Theory]
    [InlineData("fill", "torn")]
    [InlineData("kind", "[VirtualList] ItemPrefabIndex out of range. ItemPrefabIndex: 4, Length: 1")]
    public void A_fault_of_the_owner_stops_the_list_until_the_next_rebuild(string where, string logged)
    {
        VirtualList list = List(100);
        if (where == "fill")
            list.OnRequestItem = item => _ = item.Index == 2 ? throw new InvalidOperationException("torn") : 0;
        else list.GetItemPrefabIndex = index => index == 2 ? 4 : 0;
        Settle();
        Assert.Contains(logged, Assert.Single(TakeErrors()));
        Assert.Equal(3, list.Items.Count);

        list.OnRequestItem = null;
        list.GetItemPrefabIndex = null;
        list.Rebuild(100);
        Settle();
        Assert.Equal(7, list.Items.Count);
        list.SetItemPrefabs([]);
        Assert.Contains("not allowed After Initialize", Assert.Single(TakeErrors()));
    }

    [Fact]
    public void Two_kinds_without_a_choice_show_nothing_for_good()
    {
        VirtualList list = List(5, rows: "Content/Row, Content/Heading");
        Settle();
        list.Rebuild(6);
        Settle();
        Assert.Contains("[VirtualList] Must call RegGetItemPrefabIndex.", Assert.Single(TakeErrors()));
        Assert.Empty(_requested);
    }

    private static void Settle()
    {
        World.StepFrames(30);
    }

    private static void Scroll(VirtualList list, float by)
    {
        list.scrollRect.Nudge(list.scrollRect.Horizontal ? new Vector2(-by, 0) : new Vector2(0, by));
        World.Step();
    }

    /// <summary>From the view's top or left edge.</summary>
    private static float StartOf(VirtualList list, int index)
    {
        Rect row = list.Items.Single(item => item.Index == index).Rect;
        Vector2 corner = new(row.Area.Left, row.Area.Top);
        for (Node node = row.Node; node != list.Node; node = node.Parent!)
            corner += new Vector2(node.LocalPosition.X, node.LocalPosition.Y);
        return list.scrollRect.Horizontal ? corner.X - list.Rect.Area.Left : list.Rect.Area.Top - corner.Y;
    }

    private static (float Front, float Rows, float Behind) Sums(VirtualList list)
    {
        float Of(string name) => list.Node.Require<LayoutElement>("Content/" + name).PreferredHeight;
        return (Of("Front"), Of("InnerList"), Of("Behind"));
    }

    private static float Total(VirtualList list) => Sums(list).Front + Sums(list).Rows + Sums(list).Behind;

    private VirtualList List(int count, bool horizontal = false, Func<int, float>? length = null, string rows = "Content/Row")
    {
        string content = horizontal
            ? $"""<node name="Content" rect="left-fill 0 0 0 0"><HorizontalLayout padding="{PaddingFront} 0 30 0" spacing="{Spacing}"/>"""
            : $"""<node name="Content" rect="top-fill 0 0 0 0">"""
                + $"""<VerticalLayout padding="0 {PaddingFront} 0 30" spacing="{Spacing}" expandWidth="true"/>""";
        var list = Make($"""size="{ViewLength} {ViewLength}" """, $"""
            <Cover/><ScrollView horizontal="{(horizontal ? "true" : "false")}"/><VirtualList itemPrefabs="{rows}" requestInterval="0"/>
            {content}<node name="Row" size="90 90"/><node name="Heading" size="40 40" active="false"/></node>
            """).Require<VirtualList>();
        list.OnRequestItem = item =>
        {
            _requested.Add(item.Index);
            if (length is not null) item.Rect.Size = new Vector2(length(item.Index));
        };
        list.OnReleaseItem = item => _released.Add(item.Index);
        list.Rebuild(count);
        return list;
    }
}
