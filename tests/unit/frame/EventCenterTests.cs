namespace Tidewarden.UnitTests;

public sealed class EventCenterTests : WorldTest
{
    private readonly List<string> _calls = [];

    [Fact]
    public void Changes_during_a_dispatch_wait_for_its_end_also_from_a_nested_event()
    {
        Action<object?> late = _ => _calls.Add("late"), second = _ => _calls.Add("second");
        EventCenter.AddListener("A", _ => EventCenter.Invoke("B"));
        EventCenter.AddListener("A", second);
        EventCenter.AddListener("A", second);
        EventCenter.AddListener("B", _ =>
        {
            _calls.Add("nested");
            EventCenter.RemoveListener("A", second);
            EventCenter.AddListener("A", late);
        });

        EventCenter.Invoke("A");
        EventCenter.Invoke("A");

        Assert.Equal(["nested", "second", "nested", "late"], _calls);
    }

    [Fact]
    public void A_raise_inside_its_own_dispatch_is_refused_and_the_other_handlers_go_on()
    {
        EventCenter.AddListener("A", _ => EventCenter.Invoke("A"));
        EventCenter.AddListener("A", argument => _calls.Add($"{argument}"));

        EventCenter.Invoke("A", 1);
        EventCenter.Invoke("A", 2);

        Assert.Equal(["1", "2"], _calls);
        string[] errors = TakeErrors();
        Assert.Equal("exception raise on invoke event:A", errors[0]);
        Assert.Contains("cyclic invocation of an event will lead to an application anr: A", errors[1]);
    }

    [Fact]
    public void Listeners_take_a_callback_once_filter_by_type_and_leave_nothing_behind()
    {
        var listeners = new Listeners();
        var state = new GameState(true, "state");
        listeners.On<string>("A", _calls.Add);
        listeners.On<string>("A", _calls.Add);
        listeners.Once("A", () => _calls.Add("once"));
        listeners.On(state, on => _calls.Add($"{on}"));

        EventCenter.Invoke("A", "text");
        EventCenter.Invoke("A", 5);
        state.SetValue(false, GameStateChannel.Guide);
        listeners.Clear();
        EventCenter.Invoke("A", "after");
        state.SetValue(true, GameStateChannel.Guide);

        Assert.Equal(["text", "once", "False"], _calls);
    }

    [Fact]
    public void The_last_login_ending_late_does_not_take_the_new_ones_listener()
    {
        Listeners old = new(), next = new();
        Action<object?> shared = _ => _calls.Add("heard");
        old.On("A", shared);
        EventCenter.RemoveAll();
        EventCenter.Invoke("A");
        next.On("A", shared);
        old.Clear();

        EventCenter.Invoke("A");

        Assert.Equal(["heard"], _calls);
    }

    [Fact]
    public void After_the_quit_the_bus_is_deaf()
    {
        EventCenter.AddListener("A", _ => EventCenter.ClearOnApplicationQuit());
        EventCenter.AddListener("A", _ => _calls.Add("before"));
        EventCenter.Invoke("A");
        EventCenter.RemoveAll();
        EventCenter.AddListener("A", _ => _calls.Add("after"));
        EventCenter.Invoke("A");

        Assert.Empty(_calls);
    }
}
