namespace Tidewarden.Client;

/// <summary>Runs a raid.</summary>
public sealed class StealController : Component
{
    private readonly Listeners _listeners = new();

    /// <summary>Prepares the round of a spin's result; false when it cannot be played, which lets the wheel go at once. None can yet.</summary>
    public bool Initialize(JsonNode? data, int multiple) => false;

    protected override void Awake()
    {
        Global.stealController = this;
        _listeners.On(EventNames.ToSteal, () => EventCenter.Invoke(EventNames.ShowStealEffectOnWheel));
    }

    protected override void OnDestroy() => _listeners.Clear();

    [OnLogin(LoginStep.MainScene)]
    internal static void Place() => new Node(nameof(StealController), Global.MainScene).Add<StealController>();
}
