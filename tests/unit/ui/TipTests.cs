namespace Tidewarden.UnitTests;

public sealed class TipTests : WindowTest
{
    private readonly List<bool> _petsShown = [];

    public TipTests() => new Listeners().On<bool>(EventNames.PetCarryEffect, _petsShown.Add);

    [Fact]
    public void A_timed_tip_stays_in_its_place_and_closes_after_its_time_and_the_shrinking()
    {
        int grown = 0;
        UIWin tip = Open(WinID.UILittleTip, null, new UILittltTip.Param("Soon", 2) { Offset = new Vector2(50), ShowCallBack = _ => grown++ });
        World.StepSeconds(2.2);
        Assert.True(tip.IsOpened);
        Assert.Equal(1, grown);
        Assert.Equal(Vector2.Zero, tip.Rect.AnchoredPosition);
        World.StepSeconds(0.2);
        Assert.True(tip.IsDestroyed);
        Assert.Equal([false, true], _petsShown);
    }

    [Theory]
    [InlineData(WinID.UILittleTipUp, 30)]
    [InlineData(WinID.UILittleTipDown, 600)]
    public void A_tip_points_at_a_target_of_another_canvas_stays_on_the_screen_and_goes_with_any_touch(WinID id, float x)
    {
        UIWin tip = Open(id, null, new UILittltTip.Param(Target(x, 500), "A shield keeps off one attack.", new Vector2(5, -35)));
        World.StepSeconds(0.5);
        Assert.True(Vector2.Distance(new Vector2(x + 5, 465), tip.Node.ScreenPosition) < 0.1f);
        Box bubble = UIUtils.UISpaceToScreen(tip.Node.Find("Bubble")!.Rect!);
        Assert.True(bubble is { Left: > 13, Right: < 627 });
        Assert.Equal(id == WinID.UILittleTipUp, bubble.Center.Y > 465);

        Input.FeedPointer(new Vector2(5), held: true);
        World.Step();
        Assert.True(tip.IsDestroyed);
        Assert.Equal([false, true], _petsShown);
    }

    [Fact]
    public void The_shared_bubble_is_made_once_and_is_not_the_window_of_the_same_name()
    {
        UIWin window = Open(WinID.UILittleTip, null, new UILittltTip.Param("Window"));
        CoroutineProxy.Start(UILittleTip.Show(Target(300, 300), "First"));
        Finish(UILittleTip.Show(Target(100, 500), "Second", new Vector2(0, -10)));
        World.StepSeconds(0.5);

        UILittleTip bubble = Assert.Single(Global.Canvas!.Node.AllBelow<UILittleTip>());
        Box box = UIUtils.UISpaceToScreen(bubble.Rect);
        Assert.True(Vector2.Distance(new Vector2(48, 490), new Vector2(box.Left, box.Top)) < 0.1f);
        Assert.Equal("Window", TextAt(window, "Bubble/Label"));
        Input.FeedKeyStroke(Key.Escape);
        World.Step();
        Assert.Equal((false, false), (bubble.Node.Active, bubble.IsDestroyed));
    }

    [Fact]
    public void A_double_click_calls_the_shared_bubble_and_the_next_touch_dismisses_it()
    {
        Node target = Target(300, 500);
        target.EnsureRect().Size = new Vector2(60);
        target.Add<Cover>();
        target.Add<Button>().Clicked += () => CoroutineProxy.Start(UILittleTip.Show(target, "Tap me"));
        Tap(0.3);
        Tap(0.3);
        UILittleTip bubble = Assert.Single(Global.Canvas!.Node.AllBelow<UILittleTip>());
        Assert.True(bubble.Node.Active);
        Input.FeedPointer(new Vector2(5), held: true);
        World.Step();
        Assert.False(bubble.Node.Active);

        void Tap(double pause)
        {
            Input.FeedPointer(target.ScreenCenter, held: true);
            Input.FeedPointer(target.ScreenCenter, held: false);
            World.StepSeconds(pause);
        }
    }

    [Fact]
    public void A_fourth_message_pushes_the_oldest_out_and_the_rest_run_out()
    {
        Node stack = Show("kit/notice/stack");
        (string, float)[] Rows() =>
            [.. stack.Children.Where(row => row.Active).Select(row => (row.Require<Text>("Label").Value, MathF.Round(row.LocalPosition.Y))).Order()];

        foreach (string message in (string[])["a", "b", "c", "d", "e"])
            stack.Require<CommonScrollingTips>().ShowTips(message);
        World.StepSeconds(0.3);
        Assert.Equal([("c", 84), ("d", 42), ("e", 0)], Rows());
        World.StepSeconds(2.6);
        Assert.Equal(3, Rows().Length);
        World.StepSeconds(0.2);
        Assert.Empty(Rows());

        stack.Require<CommonScrollingTips>().ShowTips("f");
        World.StepSeconds(0.3);
        Assert.Equal([("f", 0)], Rows());
        Assert.Equal(1, stack.Children[^1].Require<CanvasGroup>().Alpha);
    }

    [Fact]
    public void The_pictures_of_the_code_rules_follow_the_second_and_third_line()
    {
        Node first = Open(WinID.BonusExchangeTips).Node.GetBelow<UIRuleTitlesItem>()!.Node;
        Assert.Equal(["Title", "RuleLine", "RuleLine", "Code", "RuleLine", "Gifts"], first.Children.Select(child => child.Name));
    }

    [Fact]
    public void The_assistant_fits_each_scene_with_the_same_rows_and_brings_the_pets_back()
    {
        UIWin win = Open(WinID.UIAssistant, null, UIAssistant.Scene.UIPet);
        List<UIAssistantListItem> petRows = win.Node.AllBelow<UIAssistantListItem>();
        PhysicalBtnBack.DisposeWindow();
        World.StepSeconds(0.5);
        Open(WinID.UIAssistant, null, UIAssistant.Scene.mapGold);
        World.StepSeconds(1);

        List<UIAssistantListItem> rows = win.Node.AllBelow<UIAssistantListItem>();
        Assert.Equal(new Vector2(570, 509), win.Node.Find("Container")!.Rect!.Size);
        Assert.Equal([("Coins all day", 191f), ("Dig deeper", 191f)], rows.Select(row => (row.title.Value, row.Rect.Height)));
        Assert.All(rows, row => Assert.Contains(row, petRows));
        Assert.False(Open(WinID.UIAssistant, null, UIAssistant.Scene.None).IsOpened);
        Assert.Equal([true], _petsShown);
    }

    [Theory]
    [InlineData(URLs.ProtectReward, true)]
    [InlineData("other/reward", false)]
    public void The_box_holds_input_until_its_third_stage(string path, bool sounds)
    {
        new Node("Audio").Add<AudioPlayer>();
        var box = Open(WinID.UIBrokeProtect, null, new BrokeProtect.Param(1, path)).Node.GetBelow<Skeleton>()!;
        List<string> held = [];
        while (!States.InputEnabled && held.Count < 200)
        {
            held.Add(box.Current()!.Animation.Name);
            World.Step();
        }

        Assert.Equal(["box1", "box2"], held.Distinct());
        Assert.Equal(("box3", true), (box.Current()!.Animation.Name, box.Current()!.Loops));
        Assert.Equal(sounds, Speaker.Played.Any(sound => sound.Contains("backProtect")));
    }

    private static Node Target(float x, float y) => new("Target", new Node("Overlay").Add<Canvas>().Node) { Position = new Vector3(x, y, 0) };
}
