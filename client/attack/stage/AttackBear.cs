namespace Tidewarden.Client;

/// <summary>The player's gunboat, and the fox at its cannon.</summary>
public sealed class AttackBear : Component
{
    /// <summary>Seconds from the order to fire until the fuse burns, and until the shell leaves.</summary>
    public const float shootStartDelay = 0.6666667f, shootDelay = 0.73333335f;

    private const float HelloDelay = 0.88f;

    [Bound] private Animator? _bearAnimator;
    [Bound] private Animator? _platformAnimator;
    [Bound] private Node _shellLaunchPos = null!;
    [Bound] private Node _launchPlatform = null!;
    [Bound] private Node _bear = null!;
    [Bound] private Node _shellHitLandAnimation = null!;
    [Bound] private Node _bearHitAnimation = null!;
    [Bound] private Node _stickHitShellAnimation1 = null!;
    [Bound] private Node _stickHitShellAnimation2 = null!;
    [Bound] private Node _shellSwitchAnimation = null!;

    private readonly Listeners _listeners = new();

    public static float GetWaitForShellTime() => 1.5f;

    public Vector3 GetShellLaunchStartPosition() => _shellLaunchPos.Position;

    public void Emerge()
    {
        _launchPlatform.SetActive(true);
        _bear.SetActive(true);
        After(HelloDelay, () =>
        {
            SayHello();
            PlaySayHelloAudio();
        });
    }

    public void SayHello() => _bearAnimator?.SetTrigger("SayHello");

    public void PlaySayHelloAudio() => AudioPlayer.Play("Attack_BearSayHello.mp3");

    public void Attack()
    {
        _bearAnimator?.SetTrigger("Attack");
        After(shootStartDelay, ShowBearHitAnimation);
        AudioPlayer.Play("Attack_BearStartAttack.mp3");
    }

    public void ShowBearHitAnimation() => _bearHitAnimation.SetActive(true);

    public void ShowShellHitLandAnimation() => _shellHitLandAnimation.SetActive(true);

    public void ShowStickHitShellAnimation()
    {
        _stickHitShellAnimation1.SetActive(true);
        _stickHitShellAnimation2.SetActive(true);
        AudioPlayer.Play("Attack_BearHitShell.mp3");
    }

    public void PlayShellSwitchAnimation() => _shellSwitchAnimation.Restart();

    public void PlaySinkAnimation() => TriggerBoth("Sink");

    public void PlayRefloatAnimation() => TriggerBoth("Refloat");

    protected override void Awake()
    {
        Node[] atFirstUnseen =
        [
            _launchPlatform, _bear, _shellHitLandAnimation, _bearHitAnimation,
            _stickHitShellAnimation1, _stickHitShellAnimation2, _shellSwitchAnimation,
        ];
        foreach (Node part in atFirstUnseen) part.SetActive(false);
        _listeners.On(EventNames.AttackShellHitLand, ShowShellHitLandAnimation);
    }

    protected override void OnDestroy() => _listeners.Clear();

    private void TriggerBoth(string trigger)
    {
        _bearAnimator?.SetTrigger(trigger);
        _platformAnimator?.SetTrigger(trigger);
    }
}
