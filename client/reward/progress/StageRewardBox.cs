namespace Tidewarden.Client;

/// <summary>
/// A stage's box beside a bar. Its slot holds the button "Box"; in that lie "CanGetEffect", what an opened one shows, and perhaps "Shut".
/// </summary>
public sealed class StageRewardBox
{
    private readonly Node? _shut;
    private readonly Node _opened, _canGetEffectGO;

    /// <param name="opened">The name of what only an opened box shows.</param>
    public StageRewardBox(Node slot, string opened, Action onClick)
    {
        Node box = slot.Find("Box")!;
        Slot = slot;
        Animator = box.Require<Animator>();
        _shut = box.Find("Shut");
        _opened = box.Find(opened)!;
        _canGetEffectGO = box.Find("CanGetEffect")!;
        box.Require<Button>().Clicked += onClick;
    }

    public Node Slot { get; }

    public Animator Animator { get; }

    public RewardStatus Status
    {
        get;
        set
        {
            field = value;
            _shut?.SetActive(value != RewardStatus.HasGot);
            _opened.SetActive(value == RewardStatus.HasGot);
            _canGetEffectGO.SetActive(value == RewardStatus.CanGet);
        }
    }
}
