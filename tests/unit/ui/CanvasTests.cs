namespace Tidewarden.UnitTests;

public sealed class CanvasTests : WindowTest
{
    [Fact]
    public void The_black_mask_lingers_after_its_last_holder()
    {
        var veil = Global.Canvas!.Node.Require<Image>("BlackMask/Veil");
        BlackMask.Active(false);
        BlackMask.Active(true);
        BlackMask.Active(active: true, 0.5f);
        BlackMask.Active(false);
        World.StepSeconds(1);
        BlackMask.Active(false);
        World.StepSeconds(0.35);
        Assert.Equal((true, 0.8f), (veil.IsRunning, veil.Alpha));
        World.StepSeconds(0.4);
        Assert.Equal((false, 0), (veil.IsRunning, veil.Alpha));
    }

    [Fact]
    public void A_curtain_asked_for_twice_while_it_loads_is_drawn_once_and_holds_input_while_it_opens()
    {
        CloudManage curtains = new Node("Rig").Add<CloudManage>();
        Routine first = CoroutineProxy.Start(curtains.Show(CloudManage.cloud));
        Routine second = CoroutineProxy.Start(curtains.Show(CloudManage.cloud));
        StepUntil(() => first.IsDone || second.IsDone);
        Assert.True(first.IsDone && second.IsDone && curtains is { Visible: true, IsPlayingOpen: false });
        Assert.Single(Speaker.Played, name => name.Contains("Cloud"));

        SceneChanger shown = World.Find<SceneChanger>()!;
        curtains.Progress = 0.999f;
        Assert.Equal("99%", shown.Node.Require<Text>("Progress").Value);
        curtains.Hide();
        Assert.False(States.InputEnabled);
        World.StepFrames(5);
        Finish(curtains.Show(CloudManage.cloud));
        Assert.True(shown.Node.Active && States.InputEnabled);
        curtains.Hide();
        StepUntil(() => States.InputEnabled);
        Assert.False(shown.Node.Active);
    }

    [Fact]
    public void A_curtain_taken_back_while_it_loads_never_comes()
    {
        CloudManage curtains = new Node("Rig").Add<CloudManage>();
        Routine show = CoroutineProxy.Start(curtains.Show(CloudManage.leaf));
        curtains.Hide();
        StepUntil(() => show.IsDone);
        Assert.Null(World.Find<SceneChanger>());
        Assert.True(IsFree);
    }

    [Fact]
    public void A_short_wait_never_shows_the_loading_mark()
    {
        bool Shows() => Global.Canvas!.Top.Node.Find("Loading/Mark")!.ActiveInTree;

        using (Hold.Loading())
        {
            World.StepSeconds(0.7);
            Assert.False(Shows());
            World.StepSeconds(0.2);
            Assert.True(Shows());
        }

        Assert.False(Shows());
    }

    [Fact]
    public void A_placeholder_switched_off_while_it_loads_still_comes()
    {
        NoMessageWrapper wrapper = new Node("Empty", Global.Canvas!.Popup.Node).Add<NoMessageWrapper>();
        Assert.False(wrapper.Node.Active);
        wrapper.SetText("Nothing");
        wrapper.Node.SetActive(true);
        World.Step();
        wrapper.Node.Restart();
        StepUntil(() => wrapper.Node.Children.Count > 0);
        Assert.Equal("Nothing", wrapper.Node.Require<Text>("NoMessage/Text").Value);
        Assert.NotNull(wrapper.Node.Require<Image>("NoMessage/Lookout/Wish/Icon").Sprite);
    }

    [Theory]
    [InlineData(1080, 2340, 640, 1)]
    [InlineData(1536, 2048, 853.5, 0.7498)]
    public void The_adaptive_layer_matches_the_height_of_a_wide_screen(int width, int height, double layerWidth, double scale)
    {
        var node = new Node("Layers", Global.Canvas!.Content.Node);
        Rect Child() => new Node("Layer", node).EnsureRect();
        CanvasLayer layers = node.Add<CanvasLayer>(made => (made.matchHeight, made.matchWidth, made.adaptive) = (Child(), Child(), Child()));
        layers.Adaptive(new Vector2(width, height));
        Assert.Equal(layerWidth, layers.adaptive.Width, 0.01);
        Assert.Equal(scale, layers.adaptive.Node.LocalScale.X, 0.0001);
    }

    [Fact]
    public void A_rectangle_upside_down_has_its_place_on_the_screen()
    {
        Rect rect = new Node("Mark", Global.Canvas!.Content.Node).EnsureRect();
        rect.Size = new Vector2(100, 40);
        rect.AnchoredPosition = new Vector2(30, 0);
        rect.Node.LocalEuler = new Vector3(0, 0, 180);
        Box area = UIUtils.UISpaceToScreen(rect);
        Assert.True(Vector2.Distance(area.Min, new Vector2(300, 549)) < 0.1 && Vector2.Distance(area.Size, rect.Size) < 0.1, $"{area}");
    }
}
