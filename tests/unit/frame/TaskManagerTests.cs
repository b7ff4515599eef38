namespace Tidewarden.UnitTests;

public sealed class TaskManagerTests : WorldTest
{
    private readonly List<string> _started = [];

    public TaskManagerTests() => new Node("Controller").Add<GameStateMgr>().Node.Add<TaskManager>();

    [Fact]
    public void The_highest_priority_whose_condition_holds_runs_next_and_of_equals_the_first()
    {
        bool ready = false;
        GameTask running = Queue("running", 23);
        GameTask first = Queue("first", 27);
        GameTask second = Queue("second", 27);
        GameTask dropped = Queue("dropped", 50);
        GameTask urgent = Queue("urgent", 100), waiting = Queue("waiting", 200, () => ready);
        first.Invoke();
        running.Invoke();
        dropped.Complete();
        World.StepSeconds(5);
        Assert.Equal(["running"], _started);
        Assert.True(TaskManager.Instance.IsTaskInvoke("running") && TaskManager.Instance.IsTaskInvoke("waiting"));

        foreach (GameTask task in new[] { running, urgent, first, second }) task.Complete();
        ready = true;
        World.Step();
        waiting.Complete();

        Assert.Equal(["running", "urgent", "first", "second", "waiting"], _started);
        Assert.False(TaskManager.Instance.IsTaskInvoke("waiting"));
    }

    [Fact]
    public void Nothing_starts_while_input_is_off()
    {
        using (Hold.Input())
        {
            Queue("task", 0);
            World.StepFrames(3);
        }
        Assert.Empty(_started);
        World.Step();
        Assert.Equal(["task"], _started);
    }

    [Fact]
    public void An_action_or_a_condition_that_throws_does_not_stop_the_queue()
    {
        using (Hold.Input())
        {
            new GameTask(() => throw new InvalidOperationException("action"), 9).Invoke();
            Queue("never", 5, () => throw new InvalidOperationException("condition"));
            Queue("next", 0);
        }
        World.StepFrames(3);

        Assert.Equal(["next"], _started);
        Assert.Collection(TakeErrors(),
            line => Assert.StartsWith("GameTame Exception, Message: condition; Stack: ", line),
            line => Assert.StartsWith("GameTame Exception, Message: action; Stack: ", line));
    }

    [Fact]
    public void A_task_ends_with_its_routine_however_that_ends()
    {
        new GameTask(() => Work(3)).Invoke();
        new GameTask(() => Work(3, fails: true)).Invoke();
        Queue("next", 0);
        World.StepFrames(2);
        Assert.Equal(["work"], _started);
        World.StepFrames(5);
        Assert.Equal(["work", "work", "next"], _started);
        Assert.Single(TakeErrors());
    }

    [Fact]
    public void A_task_that_gave_the_screen_back_early_keeps_its_new_place_in_the_queue()
    {
        var task = new GameTask(() => Work(3));
        task.Invoke();
        task.Complete();
        using (Hold.Input())
        {
            task.Invoke();
            World.StepFrames(5); // its first routine ends
        }
        World.Step();
        Assert.Equal(["work", "work"], _started);
    }

    private GameTask Queue(string name, int priority, Func<bool>? condition = null)
    {
        var task = new GameTask(Wait, priority, condition) { TaskName = name };
        task.Invoke();
        return task;

        IEnumerator Wait()
        {
            _started.Add(name);
            while (true) yield return null;
        }
    }

    private IEnumerator Work(int frames, bool fails = false)
    {
        _started.Add("work");
        for (int i = 0; i < frames; i++) yield return null;
        if (fails) throw new InvalidOperationException("work");
    }
}
