namespace Tidewarden.UnitTests;

public sealed class RunnerTests : WorldTest
{
    private sealed class Manager : ComponentSingleton<Manager>
    {
        public string Steps = "";

        public override void ClearDataAndStatus() => Steps += Instance == this ? "cleared " : "unregistered ";

        protected override void OnAwake() => Steps += "awake";
    }

    [Fact]
    public void The_later_of_two_managers_is_the_instance_and_the_earlier_never_returns()
    {
        Assert.Null(Manager.Instance);
        Manager earlier = new Node("Old").Add<Manager>(), later = new Node("New").Add<Manager>();
        Assert.Equal("cleared awake", earlier.Steps);
        Assert.Same(later, Manager.Instance);
        later.Node.DestroyNow();
        Assert.Null(Manager.Instance);
    }

    [Fact]
    public void Stopping_and_scene_changes_reach_only_the_scenes_routines()
    {
        Routine kept = CoroutineProxy.StartWithoutStop(Utils.DelayInvoke(null, 60));
        Routine stopped = WaitFor.Frames(999);
        CoroutineProxy.Stop(kept);
        CoroutineProxy.StopAll();
        Assert.True(stopped.Stopped);

        Routine ofScene = WaitFor.Frames(999);
        Scenes.Define(1, () => { });
        Scenes.Load(1);
        World.Step();
        Assert.True(ofScene.Stopped);
        Assert.False(kept.IsDone);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    public void A_wait_for_frames_lasts_exactly_so_many(int frames)
    {
        Routine wait = WaitFor.Frames(frames);
        StepUntil(() => wait.IsDone);
        Assert.Equal(frames, Time.Frame);
    }

    [Fact]
    public void A_floating_node_sweeps_from_the_middle_to_both_ends()
    {
        var node = new Node("Buoy") { LocalPosition = new Vector3(0, 5, 0) };
        node.Add<Suspend>(motion =>
        {
            motion.period = 2;
            motion.range = Vector3.UnitY;
            motion.suspendType = SuspendType.UNIFORM;
        });
        World.StepSeconds(1);
        Assert.Equal(6, node.LocalPosition.Y, 0.03);
        World.StepSeconds(2);
        Assert.Equal(4, node.LocalPosition.Y, 0.03);
    }
}
