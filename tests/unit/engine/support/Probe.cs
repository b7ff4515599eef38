namespace Tidewarden.UnitTests;

/// <summary>A component that notes each of its life-cycle calls, and lets a test act inside one.</summary>
public sealed class Probe : Component
{
    public List<string> Steps { get; set; } = [];

    public Action<string>? During { get; set; }

    protected override void Awake() => Note("awake");

    protected override void OnEnable() => Note("enable");

    protected override void Start() => Note("start");

    protected override void Update() => Note("update");

    protected override void LateUpdate() => Note("late");

    protected override void OnDisable() => Note("disable");

    protected override void OnDestroy() => Note("destroy");

    protected override void OnApplicationPause(bool paused) => Note(paused ? "pause" : "resume");

    private void Note(string step)
    {
        Steps.Add(step);
        During?.Invoke(step);
    }
}
