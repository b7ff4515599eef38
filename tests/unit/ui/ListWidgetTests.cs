namespace Tidewarden.UnitTests;

public sealed class ListWidgetTests : InterfaceTest
{
    private static readonly Vector2 Middle = new(320, 569);

    [Theory]
    [InlineData(0.3f, 1)]
    [InlineData(0.49f, 1)]
    [InlineData(0.5f, 2)]
    [InlineData(0.8f, 4)]
    [InlineData(-0.1f, 0)]
    public void A_drag_turns_one_page_and_one_more_for_each_whole_one(float draggedTo, int page)
    {
        ScrollToCenterChild pager = Pager(5, first: 2);
        var scroll = pager.Node.Require<ScrollView>();
        StepUntil(() => scroll.HorizontalPosition == 0.5f);
        Drag(Middle, new Vector2(30, 0), release: false);
        scroll.HorizontalPosition = draggedTo;
        Finger(Middle + new Vector2(30, 0), held: false);
        Assert.Equal(page, pager.currentPage);
        StepUntil(() => Math.Abs(scroll.HorizontalPosition - page / 4f) < 1e-5f, 3);
    }

    [Theory]
    [InlineData(0, 0.4f, 2)]
    [InlineData(0, -0.4f, 0)]
    [InlineData(-1, 0, 2)]
    public void Two_fingers_or_the_wheel_turn_a_page(float notches, float sideways, int page)
    {
        ScrollToCenterChild pager = Pager(3, first: 1);
        var scroll = pager.Node.Require<ScrollView>();
        StepUntil(() => scroll.HorizontalPosition == 0.5f);
        Input.FeedPointer(Middle, held: false);
        for (int move = 0; move < 3; move++)
        {
            Input.FeedWheel(notches, sideways);
            World.Step();
        }

        World.StepSeconds(2);
        Assert.Equal((page, page / 2f), (pager.currentPage, scroll.HorizontalPosition));
    }

    [Theory]
    [InlineData(3, new[] { 2, 0, 1 })]
    [InlineData(1, new int[0])]
    [InlineData(0, new int[0])]
    public void Pages_wrap_around_and_a_view_without_any_does_nothing(int count, int[] told)
    {
        ScrollToCenterChild pager = Pager(count, first: 0);
        List<int> pages = [];
        pager.OnPageChanged = pages.Add;
        pager.ToFront();
        pager.ToNext();
        pager.SetCurrentPageIndex(7);
        pager.ToNext();
        if (count < 2) Drag(Middle, new Vector2(-40, 0));
        Assert.Equal(told, pages);
        Assert.True(float.IsFinite(pager.Node.Require<ScrollView>().HorizontalPosition));
    }

    [Theory]
    [InlineData(0, 50, false, false)]
    [InlineData(0, 100, true, false)]
    [InlineData(-30, 0, false, true)]
    public void An_inner_view_hands_over_a_cross_drag_after_a_twentieth_of_the_screen(float x, float y, bool outerDrags, bool innerDrags)
    {
        Node outer = Make("""size="400 400" """, """
            <ScrollView/><ScrollRectEventHandler/>
            <node name="Content" rect="top-fill 0 0 0 2000">
              <node name="Inner" rect="top 0 0 400 400">
                <Cover/><InnerScrollRect horizontal="true"/><node name="Content" rect="left-fill 0 0 0 2000"/>
              </node>
            </node>
            """);
        int ends = 0;
        outer.Require<ScrollRectEventHandler>().OnEndDragCallback = _ => ends++;
        Drag(Middle, new Vector2(x, y), release: false);
        Assert.Equal((outerDrags, innerDrags), (outer.Require<ScrollView>().IsDragging, outer.Require<ScrollView>("Content/Inner").IsDragging));
        Finger(Middle + new Vector2(x, y), held: false);
        Assert.Equal((false, outerDrags ? 1 : 0), (outer.Require<ScrollView>().IsDragging, ends));
    }

    [Fact]
    public void Grid_items_are_reused_and_close_a_gap_while_input_is_held()
    {
        GameStateMgr states = new Node("States").Add<GameStateMgr>();
        var grid = Make("""size="200 400" """, """
            <TweenableGrid itemPrefab="Item"/>
            <node name="Grid"><GridLayout cellSize="100 100"/></node><node name="Content"/><node name="Item" size="100 100"/>
            """).Require<TweenableGrid>();
        List<Node> five = [], three = [];
        Finish(grid.InitContent(5, (item, _) => five.Add(item)));
        Finish(grid.InitContent(3, (item, _) => three.Add(item)));
        Assert.Equal(five.Where(item => item.Active), three);
        Assert.True(states.InputEnabled.Value);

        Vector3[] places = [.. three.Select(item => item.Position)];
        three[0].SetActive(false);
        Assert.False(states.InputEnabled.Value);
        StepUntil(() => states.InputEnabled, 1);
        Assert.Equal(places[..2], three.Skip(1).Select(item => item.Position));

        three[1].SetActive(false);
        grid.Node.SetActive(false);
        Assert.True(states.InputEnabled.Value);
    }

    private ScrollToCenterChild Pager(int pages, int first) => Make("""size="200 200" """, $"""
        <Cover/><ScrollView horizontal="true"/><ScrollToCenterChild initChild="{first}"/>
        <node name="Content" rect="left-fill 0 0 0 {pages * 200}">{string.Concat(Enumerable.Repeat("<node/>", pages))}<node active="false"/></node>
        """).Require<ScrollToCenterChild>();
}
