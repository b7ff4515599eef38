namespace Tidewarden.Client;

/// <summary>An animal of the mine, as a sprite that faces the camera: two pictures show it digging, and one asleep.</summary>
public sealed class Miners : Component
{
    private const int PickDown = 0, PickUp = 1, Asleep = 2;

    [Bound] private Sprite[] status = [];

    /// <summary>Frames for which it holds the pick up or down.</summary>
    [Bound] private int Period = 15;
    [Bound] private SpriteRenderer sprite = null!;
    [Bound] private Node _workShadowGO = null!;
    [Bound] private Node _sleepingSignGO = null!;
    [Bound] private Particles? _upgradeEffect;

    private bool _isWork, _isUp;
    private int RandomDelay;

    public void SetWorkStatus(bool isWork) => _isWork = isWork;

    public void PlayLevelUpParticle() => _upgradeEffect?.Node.Restart();

    // They don't swing in step.
    protected override void Awake() => RandomDelay = Chance.Show.Range(0, Period);

    protected override void Update()
    {
        if (Time.Frame % Period == RandomDelay)
        {
            _isUp = _isWork && !_isUp;
            int digging = _isUp ? PickUp : PickDown;
            sprite.Sprite = status[_isWork ? digging : Asleep];
        }

        _sleepingSignGO.SetActive(!_isWork);
        _workShadowGO.SetActive(_isWork);
    }
}
