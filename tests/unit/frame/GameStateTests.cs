namespace Tidewarden.UnitTests;

public sealed class GameStateTests : WorldTest
{
    private readonly GameStateMgr _states;

    public GameStateTests()
    {
        _states = new Node("Controller").Add<GameStateMgr>();
        World.Step();
        EventCenter.Invoke(EventNames.GameStart);
    }

    [Fact]
    public void A_state_returns_only_when_every_channel_has_let_go()
    {
        List<bool> changes = [];
        GameState state = _states.WheelButonEnabled;
        state.OnValueChanged += changes.Add;
        state.SetValue(false, GameStateChannel.Wheel);
        state.SetValue(false, GameStateChannel.Guide);
        state.SetValue(false, GameStateChannel.Guide);
        Assert.Equal("Guide;Wheel", state.GetChangedChannels());

        state.SetValue(true, GameStateChannel.Guide);
        Assert.False(state.Value);
        state.SetValue(true, GameStateChannel.Wheel);
        Assert.Equal([false, true], changes);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_counter_needs_a_release_for_each_hold_and_ignores_those_too_many(bool normal)
    {
        var counter = new StateReferenceCounter(new GameState(normal, "state"), GameStateChannel.Popup);
        counter.SetValue(normal);
        Hold first = counter.Take();
        counter.SetValue(!normal);
        first.Dispose();
        first.Dispose();
        Assert.Equal(!normal, counter.Value);
        counter.SetValue(normal);
        Assert.Equal(normal, counter.Value);
    }

    [Fact]
    public void Loading_switches_the_whole_chain_off_and_gives_back_what_nobody_else_holds()
    {
        Global.Camera = new Node("Camera").Add<GameCamera>();
        GameState[] chain =
        [
            _states.InputEnabled, _states.UnderPopupEnabled, _states.PhysicalBtnBackEnabled, _states.ContentEnabled,
            _states.BuildButtonEnabled, _states.CameraSwipEnabled, _states.WheelButonEnabled,
        ];
        using (Hold.Loading())
        {
            Assert.DoesNotContain(chain, state => state.Value);
            Assert.False(Global.Touch!.Enabled);
            EventCenter.Invoke(EventNames.CameraStatus, CameraStatus.Build);
        }

        Assert.Equal([_states.WheelButonEnabled], chain.Where(state => !state.Value));
        Assert.True(Global.Touch.Enabled && _states.BuildButtonVisible);
        EventCenter.Invoke(EventNames.CameraStatus, CameraStatus.Wheel);
        Assert.True(_states.WheelButonEnabled && !_states.BuildButtonVisible && !_states.UIIslandVisible);
    }

    [Fact]
    public void A_swipe_that_a_hold_cuts_ends_its_drag_and_does_not_count()
    {
        Global.Camera = new Node("Camera").Add<GameCamera>();
        List<string> heard = [];
        Global.Touch!.DragEnded += _ => heard.Add("ended");
        Global.Touch.Swiped += swipe => heard.Add($"{swipe.Direction}");
        foreach (bool cut in new[] { true, false })
        {
            for (int x = 100; x <= 400; x += 100)
            {
                if (cut && x == 300) Hold.Input().Dispose();
                Input.FeedPointer(new Vector2(x, 500), held: x < 400);
                World.Step();
            }
        }
        Assert.Equal(["ended", "ended", "Right"], heard);
    }

    [Fact]
    public void Content_and_display_are_off_until_the_game_starts()
    {
        GameStateMgr next = new Node("Controller").Add<GameStateMgr>();
        World.Step();
        Assert.False(next.ContentEnabled || next.UIMainVisible || next.BuildButtonVisible);
        EventCenter.Invoke(EventNames.GameStart);
        Assert.True(next.ContentEnabled && next.UIMainVisible && next.BuildButtonVisible);
    }

    [Fact]
    public void A_hold_of_one_second_lasts_a_little_longer()
    {
        GameStateUtils.DisableInputUntil(1f);
        World.StepSeconds(1.02);
        Assert.False(_states.InputEnabled);
        World.Step();
        Assert.True(_states.InputEnabled);
    }

    [Theory]
    [InlineData("ends")]
    [InlineData("is stopped")]
    [InlineData("throws")]
    [InlineData("is destroyed")]
    public void Input_comes_back_on_every_way_out(string way)
    {
        IEnumerator Work()
        {
            yield return null;
            if (way == "throws") throw new InvalidOperationException("broken");
            while (way != "ends") yield return null;
        }

        Routine routine = GameStateUtils.DisableInputUntil(Work());
        Assert.False(_states.InputEnabled);
        if (way == "is stopped") routine.Stop();
        if (way == "is destroyed") _states.Node.Destroy();
        World.Step();

        Assert.True(_states.InputEnabled && routine.IsDone);
        Assert.Equal(way == "throws", routine.Failed);
        Assert.Equal(way == "throws" ? 1 : 0, TakeErrors().Length);
    }

    [Fact]
    public void A_listener_that_throws_does_not_freeze_the_screen()
    {
        _states.InputEnabled.OnValueChanged += _ => throw new InvalidOperationException("broken");
        GameStateUtils.DisableInputUntil(() => true);
        Assert.True(_states.InputEnabled && _states.ContentEnabled);
        Assert.Equal(2, TakeErrors().Length);
    }

    [Fact]
    public void The_old_controller_going_leaves_the_new_ones_holds_alone()
    {
        GameStateUtils.DisableInputUntil(() => false);
        GameStateMgr next = new Node("Controller").Add<GameStateMgr>();
        using Hold hold = Hold.Input();

        _states.Node.DestroyNow();

        Assert.Same(next, GameStateMgr.Instance);
        Assert.False(next.InputEnabled);
    }
}
