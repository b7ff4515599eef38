namespace Tidewarden.UnitTests;

public sealed class NavigationTests : ContentTest
{
    private const float Y = 600;

    private readonly List<SelectPageChangeParam> _changes = [];
    private readonly GameStateMgr _states;
    private readonly NavigationMgr _navigation;
    private readonly WheelButtonMgr _spinButton;

    public NavigationTests()
    {
        var managers = new Node("Managers");
        _states = managers.Add<GameStateMgr>();
        _navigation = managers.Add<NavigationMgr>();
        _spinButton = managers.Add<WheelButtonMgr>();
        managers.Add<FucUnlockMgr>();
        Load<Template>("Common/GameCanvas").Instantiate();
        World.Step();
        EventCenter.Invoke(EventNames.GameStart);
    }

    private static Node Pager => UINavigationPage.GetBtn(0)!.Node.GetAbove<UINavigationPage>()!.Node;

    private static Canvas Bar => Pager.Require<Canvas>("Navigation");

    private int[] DrawnPages => [.. Enumerable.Range(0, 5).Where(page => _navigation.PageChildTransList[page].Require<Canvas>().Enabled)];

    public override void Dispose()
    {
        Screen.HiddenEdges = default;
        base.Dispose();
    }

    [Fact]
    public void A_tap_slides_to_its_page_and_draws_only_what_is_in_view()
    {
        Start();
        Assert.Equal([2], DrawnPages);
        Assert.Equal([108, 108, 208, 108, 108], Enumerable.Range(0, 5).Select(page => UINavigationPage.GetBtn(page)!.Width));
        Assert.Equal(216, Pager.Find("Navigation/Bar/Strip")!.Rect!.AnchoredPosition.X);

        List<int> again = [];
        EventCenter.AddListener(EventNames.OnClickCurrentSelectTabAgain, index => again.Add((int)index!));
        Tap(0);
        Assert.True(UINavigationPage.IsMoving);
        Assert.Equal([0, 1, 2], DrawnPages);
        Tap(0); // the second half of a double click
        Rest();
        Assert.Equal([0], DrawnPages);
        Assert.Equal(0, _navigation.CurrentPageIndex);
        Assert.Equal(2, _navigation.LastPageIndex);
        Assert.Equal(0f, _navigation.CurrentTotalProgress);
        Assert.Equal([208, 108, 108, 108, 108], Enumerable.Range(0, 5).Select(page => UINavigationPage.GetBtn(page)!.Width));
        Assert.Contains("ShopClick", Assert.Single(Speaker.Played));

        Assert.Empty(again);
        Tap(0);
        Tap(0);
        Assert.Equal(0, Assert.Single(again));
        Assert.Single(_changes);
    }

    [Theory]
    [InlineData(-100, 0, 40, 2)]
    [InlineData(-100, 0, 4, 3)]
    [InlineData(260, 0, 60, 1)]
    [InlineData(-100, 300, 4, 2)]
    [InlineData(-100, 0, 1, 3, 10)]
    public void A_swipe_turns_the_page_when_it_is_long_or_quick(float x, float y, int frames, int page, int framesASecond = 45)
    {
        Start();
        Time.FrameRate = framesASecond;
        Swipe(new Vector2(x, y), frames);
        Rest();
        Assert.Equal((page, page / 4f), (_navigation.CurrentPageIndex, _navigation.CurrentTotalProgress));
        Assert.Equal(page != 2, Speaker.Played.Exists(sound => sound.Contains("SwipeScreen")));
    }

    [Fact]
    public void A_button_behind_the_pages_can_be_clicked_and_a_swipe_can_begin_on_it()
    {
        Start();
        int clicks = 0;
        Template.Parse("Test", """<template rect="fill"><Cover/><Button/></template>""", Archives.Source)
            .Instantiate(Global.Canvas!.Scene.Node).Require<Button>().Clicked += () => clicks++;
        Swipe(Vector2.Zero, 1);
        Swipe(new Vector2(-250, 0), 8);
        Assert.Equal((1, 3), (clicks, _navigation.CurrentPageIndex));
    }

    [Fact]
    public void A_swipe_that_begins_on_a_list_turns_the_page()
    {
        Start();
        Template.Parse("Test", """
            <template rect="fill"><ScrollView/><Cover/><node name="Content" rect="top-fill 0 0 0 0" size="640 3000"/></template>
            """, Archives.Source).Instantiate(_navigation.PageChildTransList[2]);
        Swipe(new Vector2(-250, 0), 8);
        Assert.Equal(3, _navigation.CurrentPageIndex);
    }

    [Fact]
    public void The_type_of_a_jump_travels_with_the_next_change_only()
    {
        Start();
        _navigation.JumpToAssignedPage(NavigationPageIndex.None);
        Assert.False(UINavigationPage.IsMoving);
        _navigation.JumpToAssignedPage(NavigationPageIndex.Union, SelectPageChangeSceneType.None);
        Rest();
        Tap(1);
        Rest();
        _navigation.JumpToAssignedPage(NavigationPageIndex.GuardCard, SelectPageChangeSceneType.None);
        Tap(0);
        Rest();
        Pager.GetBelow<NavigationGroup>()!.SelectedIndex = 7;
        Assert.Equal([(4, -1), (1, 0), (0, -1), (-1, 0)], _changes.Select(change => (change.SelectedPage, (int)change.Type)));
        Assert.False(UINavigationPage.IsMoving);
    }

    [Fact]
    public void Disabled_content_ends_a_swipe_and_the_pages_are_freed_when_auto_play_ends()
    {
        Start();
        Swipe(new Vector2(-250, 0), 8, release: false);
        Hold content = Hold.Content();
        Rest();
        Finger(new Vector2(70, Y), held: false);
        Assert.Equal(0.5f, _navigation.CurrentTotalProgress);

        _spinButton.ChangeCurrentState(WheelButtonState.AutoPlay);
        content.Dispose();
        Assert.True(_states.ContentEnabled.Value && Pager.Find("Pages/RaycastMask")!.Active);
        Tap(3);
        Assert.Equal((false, 2), (_spinButton.IsAutoPlay, _navigation.CurrentPageIndex));
        World.Step();
        Swipe(new Vector2(-250, 0), 8);
        Assert.Equal(3, _navigation.CurrentPageIndex);
    }

    [Fact]
    public void Red_wins_over_green_and_a_selected_page_hides_its_marks()
    {
        var data = new Notices(NavigationName.Union) { Red = 3, Green = 5 };
        _navigation.Put(data);
        Start();
        Node button = UINavigationPage.GetBtn(4)!.Node;
        string[] Shown() =>
            [.. button.Find("DotGo")!.AllBelow<Text>().Where(text => text.Node.ActiveInTree).Select(text => text.Node.Parent!.Name + text.Value)];
        Assert.Equal(["RedDot3"], Shown());
        Assert.True(button.Find("SpecialBg")!.Active);

        data.Red = 0;
        _navigation.RefreshNotice(NavigationName.Shop);
        Assert.Equal(["RedDot3"], Shown());
        _navigation.RefreshNotice(NavigationName.Union);
        Assert.Equal(["GreenDot5"], Shown());
        Tap(4);
        Assert.Empty(Shown());
        Assert.False(button.Find("SpecialBg")!.Active);
    }

    [Theory]
    [InlineData(NavigationName.Shop, 0)]
    [InlineData(NavigationName.Union, 4)]
    public void A_bubble_waits_for_the_wheel_page_and_stays_on_the_screen(string name, int index)
    {
        var data = new Notices(name);
        _navigation.Put(data);
        Start();
        Global.Camera = new Node("Camera").Add<GameCamera>();
        Node button = UINavigationPage.GetBtn(index)!.Node;
        Tap(1);
        data.ShowBubble("Your crew has sent you a gift!");
        Assert.Null(button.GetBelow<NavigationNoticeBubble>());

        Tap(2);
        Rest();
        NavigationNoticeBubble bubble = button.GetBelow<NavigationNoticeBubble>()!;
        Assert.True(bubble.IsShowing());
        Assert.InRange(button.ScreenPosition.X + (index == 0 ? bubble.Rect.Area.Left : bubble.Rect.Area.Right), 0, 640);
        Assert.Equal(button.ScreenPosition.X, bubble.Node.Find("arrow")!.ScreenPosition.X, 0.1f);
        Tap(1);
        StepUntil(() => !bubble.Node.Active, 0.3);
    }

    [Fact]
    public void A_novice_sees_padlocks_until_the_guide_opens_them_and_is_never_covered()
    {
        Global.userData.Guide = 1;
        Start();
        bool Locked(int page) => UINavigationPage.GetBtn(page)!.Node.Find("IconContainer/Lock")?.Active == true;
        Assert.True(Locked(0));
        Assert.True(Locked(1));
        Assert.False(Locked(2));
        Assert.False(Locked(3));
        Assert.True(Locked(4));
        using Hold content = Hold.Content();
        Assert.False(Pager.Find("Pages/RaycastMask")!.Active);
        EventCenter.Invoke(EventNames.PlayNavigationUnlockAni);
        StepUntil(() => !Locked(0) && !Locked(1) && !Locked(4), 1);
    }

    [Theory]
    [InlineData(0, 0, 106, 100)]
    [InlineData(34, -30, 136, 120)]
    public void The_bar_slides_away_and_comes_back_to_its_place_unless_it_is_forced_hidden(float inset, float rest, float pages, float line)
    {
        Start();
        Screen.HiddenEdges = new Edges(0, 0, 0, inset);
        SafeAreaAdaptiver.Initialize();
        Assert.Equal((pages, line),
            (Pager.Find("Pages/ScrollView")!.Rect!.OffsetMin.Y, UINavigationPage.GetBtn(0)!.Node.Find("CutLine")!.Rect!.Height));

        _navigation.SetForceHideNavigationBar(true);
        UINavigationPage.ShowNaviationPage(isShow: false, needAni: true);
        float lowest = 0;
        StepUntil(() =>
        {
            lowest = Math.Min(lowest, Bar.Rect.OffsetMin.Y);
            return lowest < 0 && !Bar.Enabled;
        }, 0.4);
        Assert.InRange(lowest, rest - 136, rest - 110);
        UINavigationPage.ShowNaviationBar(isShow: true, needAni: true);
        Assert.False(Bar.Enabled);

        _navigation.SetForceHideNavigationBar(false);
        UINavigationPage.ShowNaviationPage(isShow: true, needAni: false);
        Assert.Equal((true, rest), (Bar.Enabled, Bar.Rect.OffsetMin.Y));
    }

    [Theory]
    [InlineData("top", 0)]
    [InlineData("both", 0.05f)]
    public void A_panel_keeps_clear_of_a_notch(string type, float lowerAnchor)
    {
        Screen.HiddenEdges = new Edges(0, Screen.Height / 10, 0, Screen.Height / 20);
        Node panel = Template.Parse("Test", $"""
            <template rect="fill"><SafeAreaAdaptiver adapteType="{type}"/><SafeAreaRectMask/></template>
            """, Archives.Source).Instantiate(Global.Canvas!.Content.Node);
        Assert.Equal(lowerAnchor, panel.Rect!.AnchorMin.Y, 1e-4f);
        Assert.Equal(0.9f, panel.Rect.AnchorMax.Y, 1e-4f);
        Assert.NotNull(panel.Get<Mask>());
        StepUntil(() => Global.Assets.dangerAreaMaskSprites is { Length: > 0 });
    }

    [Theory]
    [InlineData("build", "BuildPage")]
    [InlineData("none", "Content")]
    public void A_template_finds_its_page_or_else_stands_in_the_content(string page, string parent)
    {
        Start();
        Node node = Template.Parse("Test", $"""<template rect="fill"><NavigationPageLayout layer="{page}"/></template>""", Archives.Source)
            .Instantiate();
        Assert.EndsWith(parent, node.Parent!.Path.Replace("/PageParent", ""));
    }

    [Fact]
    public void A_canvas_steps_back_for_a_raid_and_returns_on_the_wheel_page()
    {
        GameCamera camera = new Node("Camera").Add<GameCamera>();
        Canvas canvas = new Node("Panel").Add<Canvas>(added => added.PlaneDistance = 2);
        canvas.Node.Add<AdjustPlaneDistance>();
        foreach ((CameraStatus status, float distance)
            in new[] { (CameraStatus.StealPrepare, 3.8f), (CameraStatus.StealTarget, 3.8f), (CameraStatus.Wheel, 2) })
        {
            camera.Status = status;
            EventCenter.Invoke(EventNames.CameraStatus, status);
            Assert.Equal(distance, canvas.PlaneDistance);
        }
    }

    [Fact]
    public void A_panel_slides_in_once_and_is_switched_off_after_sliding_out()
    {
        var panel = Template.Parse("Test", """<template size="200 100"><SliderPanel autoActive="true"/></template>""", Archives.Source)
            .Instantiate(Global.Canvas!.Popup.Node).Require<SliderPanel>();
        Assert.Equal(100, panel.Node.LocalPosition.Y);
        Finish(panel.Show());
        Finish(panel.Show());
        Assert.Equal(0, panel.Node.LocalPosition.Y);
        Assert.Contains("PanelShow", Assert.Single(Speaker.Played));
        Finish(panel.Hide());
        Assert.Equal((100, false), (panel.Node.LocalPosition.Y, panel.Node.Active));
    }

    private static void Rest()
    {
        World.StepFrames(25);
    }

    private static void Finger(Vector2 position, bool held = true)
    {
        Input.FeedPointer(position, held);
        World.Step();
    }

    private static void Tap(int page)
    {
        Vector2 place = UINavigationPage.GetBtn(page)!.Node.ScreenPosition;
        Finger(new Vector2(place.X, 40));
        Finger(new Vector2(place.X, 40), held: false);
    }

    private static void Swipe(Vector2 by, int frames, bool release = true)
    {
        for (int i = 0; i <= frames; i++) Finger(new Vector2(320, Y) + by * i / frames);
        if (release) Finger(new Vector2(320, Y) + by, held: false);
    }

    private void Start()
    {
        Finish(UINavigationPage.InitNavigationPage());
        Rest();
        EventCenter.AddListener(EventNames.OnSelectedPageChange, change => _changes.Add((SelectPageChangeParam)change!));
    }

    private sealed class Notices(string id) : NavigationData(id)
    {
        public int Red, Green;

        public override bool IsShowRedNotice() => Red > 0;
        public override bool IsShowGreenNotice() => Green > 0;
        public override int RedNoticeNum() => Red;
        public override int GreenNoticeNum() => Green;
        public override bool IsShowSpecial() => true;
        public override bool IsShowBubble() => TipsWords != "";
    }
}
