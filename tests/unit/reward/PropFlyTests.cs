using static Tidewarden.Client.PropFlyDestinationAnchor;
using static Tidewarden.Client.PushRewardInfo;

namespace Tidewarden.UnitTests;

public sealed class PropFlyTests : EffectTest
{
    private readonly Node _icon;
    private int _arrivals;

    public PropFlyTests()
    {
        States.Node.Add<GameStateUtils>();
        _icon = Make("""<Image sprite="icon/gem"/>""");
    }

    [Theory]
    [InlineData(0, false, false, 0.9)]
    [InlineData(0.3, false, false, 0.6)]
    [InlineData(1, false, false, 0.2)]
    [InlineData(0, true, false, 1.4)]
    [InlineData(0, true, true, 0.9)]
    public void The_owner_and_the_sender_are_told_as_the_icon_arrives(double ahead, bool hold, bool dropDown, double seconds)
    {
        Node anchor = Anchor("main-entrance", "pic", ahead, dropDown ? SpecialFly_DropDown : null);
        bool done = false;
        EventCenter.Invoke(EventNames.SpriteFly, new PropFlyParam(_icon, new(PropFlyDestination.MainEntrance), () => done = true, hold));
        Assert.False(States.InputEnabled);
        Assert.Equal(0, Vector2.Distance(_icon.ScreenPosition, anchor.Children.Single().ScreenPosition), 0.1);

        anchor.SetActive(false);
        AssertTakes(seconds, () => done);
        Assert.Equal(1, _arrivals);
        World.StepSeconds(0.8);
        Assert.Empty(anchor.Children);
        Assert.True(States.InputEnabled);
    }

    [Fact]
    public void Each_anchor_takes_its_own_of_the_pushed_icons_a_frame_apart()
    {
        Node[] anchors = [Anchor("main-entrance", "pic"), Anchor("main-entrance", "fruit"), Anchor("main-menu", ""), Anchor("main-menu", "")];
        anchors[3].SetActive(false);
        var shown = new PushRewardShowParam(Pushed("piece", 1));
        shown.TryMerge(Pushed("piece", 2));
        shown.TryMerge(Pushed("heart", 0));
        shown.rewardList[2].FlyDestination = new(PropFlyDestination.MainMenu);

        EventCenter.Invoke(EventNames.OnGainPushReward, "something else");
        EventCenter.Invoke(EventNames.OnGainPushReward, shown);
        Assert.Equal([1, 0, 1, 0], anchors.Select(anchor => anchor.Children.Count));
        World.StepSeconds(0.05);
        Assert.Equal([2, 0, 1, 0], anchors.Select(anchor => anchor.Children.Count));
        AssertTakes(0.7, () => States.InputEnabled);
        World.StepSeconds(0.3);
        Assert.Equal(3, _arrivals);
    }

    [Fact]
    public void Twelve_items_are_dealt_half_a_second_apart_and_end_in_their_slots()
    {
        var slots = Load<Template>("LuckyBox/Slots").Instantiate<UIGuardCardItemPos>(_icon);
        var handler = new RewardFlyToPosHandler(_icon, _icon, slots, new ObjectPool(Load<Template>("LuckyBox/Item"), 12, autoRecycle: true));
        List<Node> landed = [];
        Routine dealing = CoroutineProxy.Start(
            handler.DisplayReward([.. Enumerable.Range(1, 12).Select(n => new RewardDetailData("tili", n, n, 0, ""))], landed.Add));

        AssertTakes(5.5, () => dealing.IsDone, slack: 0.15);
        AssertTakes(0.6, () => landed.Count == 12);
        Assert.All(landed.Index(), each => Assert.Equal(
            ($"{each.Index + 1}", slots.GetTarTrans(12, each.Index).LocalPosition, slots.GetTarTrans(12, each.Index).LocalScale),
            (each.Item.Require<Text>("Card/Amount").Value, each.Item.LocalPosition, each.Item.LocalScale)));
        Assert.Same(slots.GetTarTrans(1, 0), slots.GetTarTrans(13, 4));
    }

    [Fact]
    public void An_entrance_bounces_for_23_frames_from_its_last_shake()
    {
        Node entrance = Make("""<node name="A" scale="0.5"><Animator graph="kit/entrance-bounce"/><EntranceShakerWithCollectEffect/></node>""")
            .Find("A")!;
        var shaker = entrance.Require<EntranceShakerWithCollectEffect>();
        World.StepSeconds(0.2);
        Assert.Equal(0.5f, entrance.LocalScale.X);
        shaker.Shake();
        World.StepSeconds(0.3);
        shaker.Shake();
        AssertTakes(23.0 / Time.FrameRate, () => !entrance.Require<Animator>().Enabled, slack: 0.01);
        Assert.Equal(0.5f, entrance.LocalScale.X);
    }

    private static PushRewardInfo Pushed(string key, int subKey) =>
        new(new RewardDetailData(key, 1, 1, subKey, "")) { rewardItem = Load<Template>("GainReward/RewardItem_Card").Instantiate<RewardItem>() };

    private Node Anchor(string destination, string param, double ahead = 0, PropFlyController? flight = null)
    {
        Node anchor = Make(
            $"""<node name="A" at="200 300"><PropFlyDestinationAnchor destination="{destination}" invokeDoneAheadTime="{ahead}"/></node>""")
            .Find("A")!;
        anchor.Require<PropFlyDestinationAnchor>().SetParam(param, () => _arrivals++, flight);
        return anchor;
    }
}
