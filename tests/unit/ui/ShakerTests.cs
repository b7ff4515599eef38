namespace Tidewarden.UnitTests;

public sealed class ShakerTests : ContentTest
{
    private const string Dot = """<node name="Dot"><Image/></node>""";

    private readonly Node _canvas;

    public ShakerTests() => _canvas = new Node("Canvas").Add<Canvas>().Node;

    [Theory]
    [InlineData("listItemAppearScale", 0, 0.6f)]
    [InlineData("listItemAppearScale", 0.37f, 1.096f)]
    [InlineData("listItemAppearScale", 1.7f, 1)]
    [InlineData("WheelEnergyText", 0, 0.72f)]
    [InlineData("WheelEnergyText", 0.37f, 1.315f)]
    [InlineData("WheelEnergyText", 1, 1.2f)]
    public void An_appearance_follows_its_curve(string type, float percent, float scale)
    {
        Node node = Make($"""<UIShaker shakeType="{type}"/>""");
        node.Require<UIShaker>().ScalePercent = percent;
        Assert.Equal(scale, node.LocalScale.X, 0.001f);
    }

    [Theory]
    [InlineData("ButtonBreathAnimation", Dot, new[] { 0.5f, 6, 11.5f })]
    [InlineData("gapScaleWithRedPoint", Dot, new[] { 5, 10.5f })]
    [InlineData("UIMainAppear", Dot, new[] { 5, 10.5f })]
    [InlineData("ActiveButtonEffect", Dot, new[] { 0, 5.2f, 10.7f })]
    [InlineData("gapScaleWithRedPoint", """<node active="false"><Image/></node>""", new float[0])]
    [InlineData("None", Dot, new float[0])]
    public void Squashes_begin_on_time_while_the_dot_shows(string type, string child, float[] times)
    {
        Node node = Make($"""<UIShaker shakeType="{type}"/>{child}""");
        List<float> began = [];
        for (int frame = 0, resting = 2; frame < 12 * Time.FrameRate; frame++)
        {
            if (node.LocalScale != Vector3.One && resting > 1) began.Add((float)frame / Time.FrameRate);
            resting = node.LocalScale == Vector3.One ? resting + 1 : 0;
            World.Step();
        }

        Assert.Equal(times, began, (a, b) => MathF.Abs(a - b) < 0.1f);
    }

    [Fact]
    public void A_dot_that_goes_during_a_squash_leaves_the_button_in_shape()
    {
        Node node = Make($"""<Animator graph="kit/Button"/><UIShaker shakeType="ButtonBreathAnimation"/>{Dot}""");
        World.StepSeconds(0.65);
        Assert.False(node.Require<Animator>().Enabled);
        node.Find("Dot")!.SetActive(false);
        World.Step();
        Assert.Equal((Vector3.One, true), (node.LocalScale, node.Require<Animator>().Enabled));
    }

    [Fact]
    public void A_dropping_child_ends_where_it_rested_however_often_it_is_restarted()
    {
        Node node = Make("""<UIShaker shakeType="listItemAppearDrop"/><node name="Child" rect="center 3 4 70 70"/>""");
        World.Step();
        node.Restart();
        Assert.Equal(new Vector2(3, 24), node.Find("Child")!.Rect!.AnchoredPosition);
        World.StepSeconds(0.35);
        Assert.Equal(new Vector2(3, 4), node.Find("Child")!.Rect!.AnchoredPosition);

        Make("""<UIShaker shakeType="listItemAppearDrop"/>""");
        Assert.Contains("there must be a child when using drop", Assert.Single(TakeErrors()));
    }

    [Fact]
    public void A_group_keeps_its_pace_and_its_sizes_when_it_is_shown_twice()
    {
        Node node = Make("""<UIGroupAppear gap="0.03" showImmediately="false"/>""" + string.Concat(Enumerable.Repeat("""<node scale="2"/>""", 10)));
        var group = node.Require<UIGroupAppear>();
        group.SetupItems([null, .. node.Children]);
        group.Show();
        World.Step();
        group.Show();
        float start = Time.Now;
        StepUntil(() => node.Children[^1].LocalScale.X > 0);
        Assert.Equal(0.28f, Time.Now - start, 0.02f);
        World.StepSeconds(0.6);
        Assert.All(node.Children, item => Assert.Equal(2, item.LocalScale.X));
    }

    [Fact]
    public void A_group_of_animators_starts_them_one_by_one_each_time_that_it_is_shown()
    {
        const string Item = """<node><Animator graph="kit/stamp"/></node>""";
        Node node = Make($"""<UIGroupAppear type="animation" delay="0.2" gap="0.5" showImmediately="false"/>{Item}{Item}""");
        var group = node.Require<UIGroupAppear>();
        group.SetupItems([.. node.Children]);
        for (int round = 0; round < 2; round++)
        {
            group.Show();
            AssertSizesAfter(0.15, 0, 0);
            AssertSizesAfter(0.5, 1, 0);
            AssertSizesAfter(0.5, 1, 1);
        }

        void AssertSizesAfter(double seconds, params float[] sizes)
        {
            World.StepSeconds(seconds);
            Assert.Equal(sizes, node.Children.Select(item => item.LocalScale.X));
        }
    }

    [Theory]
    [InlineData("kit/Button", true)]
    [InlineData("kit/tab-selected", false)]
    public void Only_a_buttons_animator_sleeps_between_presses(string graph, bool sleeps)
    {
        Node node = Make($"""<Image/><Animator graph="{graph}"/><Button transition="clip"/><UIBtnAnimatorOptimize/>""");
        foreach (bool held in (bool[])[false, true, false])
        {
            Input.FeedPointer(node.ScreenCenter, held);
            World.StepSeconds(0.4);
            Assert.Equal(held || !sleeps, node.Require<Animator>().Enabled);
            Assert.Equal(held && sleeps ? 0.92f : 1, node.LocalScale.X, 0.001f);
        }
    }

    [Theory]
    [InlineData(1138, 30)]
    [InlineData(738, 230)]
    public void A_tag_is_let_down_to_the_window_and_pulled_up_out_of_view(float windowHeight, float rope)
    {
        var anchor = Make("""<HangTagAnchor prefab="Common/HangTag" showOffsetY="30"/>""").Require<HangTagAnchor>();
        Rect item = anchor.Node.Children[0].Rect!;
        Assert.Equal(-158, item.Height); // the tag, and room to swing
        anchor.Init(new Box(0, 0, 500, windowHeight), null);
        Finish(anchor.ShowTag(0.1f));
        Assert.Equal(rope, item.Height);
        Finish(anchor.HideTag());
        Assert.Equal(-158, item.Height); // the tag, and room to swing
    }

    [Theory]
    [InlineData("money", 0xFFE83B)]
    [InlineData("diamond", 0x83FF7A)]
    public void A_gain_rises_in_its_colour_and_calls_back_once(string key, uint color)
    {
        Node node = Show("kit/text/rising");
        int calls = 0;
        node.Require<RisingTextItem>().Show(new RewardDetailData(key, 120, 300), () => calls++);
        World.StepSeconds(0.5);
        var label = node.Require<Text>("Value");
        Assert.Equal("+120", label.Value);
        Assert.Equal(Color.Hex(color), label.Color.WithAlpha(1));
        Assert.Equal(50, label.Node.LocalPosition.Y);
        Assert.Equal(1, calls);
        Assert.Equal(0.01f, label.Alpha, 0.001f);
    }

    [Fact]
    public void Plump_copies_stand_below_each_other_at_the_size_of_the_text()
    {
        LanguageController.s_languageDict["Test.win"] = "<size=39>Win</size>";
        Node node = Make("""<node><Text/></node><node><Text/></node><node><Text/></node><PlumpText key="Test.win" anchor="top"/>""");
        Assert.Equal([-7.2f, -3, 0], node.Children.Select(copy => MathF.Round(copy.Rect!.AnchoredPosition.Y, 2)));
        Assert.All(node.AllBelow<Text>(), copy => Assert.Equal(("<size=39>Win</size>", 39, 1), (copy.Value, copy.Size, copy.Rect.Pivot.Y)));
    }

    [Theory]
    [InlineData(99, Alignment.Left)]
    [InlineData(100, Alignment.TopLeft)]
    public void A_row_is_aligned_once_its_text_is_there(float textHeight, Alignment align)
    {
        Node node = Make($"""<HorizontalLayout align="bottom"/><HorizontalLayoutContent/><node name="T" size="50 {textHeight}"><Text/></node>""");
        World.StepSeconds(0.1);
        Assert.Equal(Alignment.Bottom, node.Require<HorizontalLayout>().Align);
        node.Require<Text>("T").Value = "Here";
        World.Step();
        Assert.Equal(align, node.Require<HorizontalLayout>().Align);
    }

    [Theory]
    [InlineData("addaptive", 0.8436f, 0.8436f)]
    [InlineData("match-width", 0.8436f, 1)]
    public void An_effect_is_fitted_to_the_narrow_screen(string type, float stored, float shown)
    {
        Node node = Make($"""<ParticleAdaptive type="{type}" alsoScaleGameobject="true"/>""");
        Assert.Equal((stored, shown), (MathF.Round(node.Require<ParticleScaler>().particleScale, 4), MathF.Round(node.LocalScale.X, 4)));
    }

    private Node Make(string content) =>
        Template.Parse("Test", $"""<template size="100 100">{content}</template>""", Archives.Source).Instantiate(_canvas);
}
