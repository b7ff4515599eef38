namespace Tidewarden.UnitTests;

public sealed class FigureTests : EffectTest
{
    public FigureTests() => Load<SkeletonData>("Mascot/Fox");

    [Fact]
    public void A_figure_loaded_by_name_appears_and_loops_and_a_second_play_tells_each_event_once()
    {
        Node node = Make("");
        List<string> told = [];
        var config = DynamicSpineConfig.CreateByName("box");
        config.SetOnPlayCallback(() => told.Add(node.Require<Skeleton>().Current()!.Animation.Name));
        config.SetEventHandler(told.Add);
        Finish(DynamicSpine.Play(node, config, isDestroyOnFinish: false));
        Finish(DynamicSpine.Play(node, config, isDestroyOnFinish: false));
        World.StepSeconds(3);

        Assert.Equal(["chuxian", "land", "land"], told);
        Assert.True(node.Require<Skeleton>().Current() is { Animation.Name: "loop", Loops: true });
    }

    [Theory]
    [InlineData("box", true)]
    [InlineData("nobody", false)]
    public void A_figure_that_is_to_go_at_its_end_does_so_only_if_it_has_played(string name, bool plays)
    {
        Node parent = Make("");
        bool played = false;
        var config = new DynamicSpineConfig(name, "chuxian", startLoop: false);
        config.SetOnPlayCallback(() => played = true);
        Finish(DynamicSpine.PlayWithParent(parent, config, isDestroyOnFinish: true), mostSeconds: 1.2);
        World.Step();
        Assert.Equal((plays, plays), (played, parent.Children.Count == 0));
    }

    [Fact]
    public void A_path_that_leads_nowhere_is_logged()
    {
        Finish(DynamicSpine.Play(Make(""), DynamicSpineConfig.SpineWithDefaultConfig("lost", "lost"), isDestroyOnFinish: false));
        Assert.Contains(TakeErrors(), error => error.Contains("Load spine asset fail:lost"));
    }

    [Theory]
    [InlineData("hop wave idle", true, "hop wave idle idle")]
    [InlineData("hop wave idle", false, "hop wave idle")]
    [InlineData("", true, "wave hop")]
    public void A_list_of_animations_replaces_an_earlier_one_and_plays_in_order(string list, bool loopAtEnd, string ended)
    {
        Node node = Make("""<Skeleton data="Mascot/Fox"/><AttachSpriteToSpine/>""");
        List<string> names = [];
        node.Require<Skeleton>().Completed += play => names.Add(play.Animation.Name);
        node.Require<AttachSpriteToSpine>().PlayAnimationList(["wave", "hop"], isLoopAtEnd: false);
        node.Require<AttachSpriteToSpine>().PlayAnimationList(list.Split(' ', StringSplitOptions.RemoveEmptyEntries), loopAtEnd);
        World.StepSeconds(7);
        Assert.Equal(ended, string.Join(' ', names));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_button_figure_rests_between_its_rounds(bool loop)
    {
        int rounds = 0;
        Make($"""<Skeleton data="Mascot/Fox" animation="hop" loop="{loop}"/><BtnSpineGaper/>""").Require<Skeleton>().Completed += _ => rounds++;
        AssertTakes(0.9, () => rounds == 1);
        AssertTakes(2.9, () => rounds == 2);
    }

    [Fact]
    public void A_name_that_the_language_lacks_leaves_no_lettering()
    {
        Node node = Make("""<Skeleton/><LocalizationSpine spineName="Hurray"/>""");
        World.Step();
        Assert.True(node.Require<Skeleton>().Has("cheer"));
        node.Require<LocalizationSpine>().SetSpine("Nothing");
        Assert.Null(node.Require<Skeleton>().Data);
    }

    [Fact]
    public void A_head_spins_in_to_its_own_size_and_a_hide_cuts_a_show_short()
    {
        Node node = Make("""<node name="Head" scale="2"><HeadAnimation/></node>""").Find("Head")!;
        var head = node.Require<HeadAnimation>();
        Assert.False(node.Active);
        head.Show(0.2f);
        AssertTakes(0.7, () => node.LocalScale.X == 2 && head.rotation == 0);
        head.Hide();
        head.Show();
        World.StepSeconds(0.6);
        Assert.True(node.Active);

        head.Hide();
        head.Show();
        head.Hide();
        AssertTakes(0.3, () => !node.Active);
        World.StepSeconds(0.5);
        Assert.Equal((0.2f, 90), (node.LocalScale.X, Math.Round(node.LocalEuler.Z)));
    }
}
