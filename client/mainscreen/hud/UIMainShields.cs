namespace Tidewarden.Client;

/// <summary>The top bar's three shield slots: a won shield flies in, one too many bounces off, a used one breaks.</summary>
public sealed class UIMainShields : Component
{
    private const float FlightSeconds = 13f / 30;

    [Bound] private Image[] shieldDisplay = [];

    /// <summary>What shakes when a shield arrives.</summary>
    [Bound] private Node _frame = null!;
    [Bound] private Node shieldTransform = null!;
    [Bound] private Node _shieldEffectGO = null!;
    [Bound] private Node _shieldCrashGO = null!;
    [Bound] private Node _shieldExpoGO = null!;

    private readonly Listeners _listeners = new();

    public void Refresh()
    {
        for (int i = 0; i < shieldDisplay.Length; i++) shieldDisplay[i].Enabled = Global.islandData.shield > i;
    }

    protected override void Start()
    {
        _listeners.On<Vector3>(EventNames.ShieldFly, from => Run(ShieldAni(from)));
        _listeners.On(EventNames.ShieldAttacked, () => Run(ShieldBroken()));
    }

    protected override void OnDestroy() => _listeners.Clear();

    private static void PlayAt(Node effect, Vector3 position)
    {
        effect.Position = position;
        effect.Restart();
    }

    private IEnumerator ShieldAni(Vector3 onWheel)
    {
        int before = Global.islandData.preShield;
        int now = Global.islandData.shield;
        int slots = shieldDisplay.Length;
        int energy = Wheel.Instance.Alive()?.energyDiff ?? 0;
        if (before != slots || now != slots) AudioPlayer.Play("ShieldFly.mp3");

        Vector3 destPosition = shieldDisplay[Math.Clamp(before, 0, slots - 1)].Node.Position;
        Tween.StopAll(shieldTransform);
        Camera? wheelCamera = Camera.FirstThatSees(Layers.Of(MainSceneLayout.WheelLayer));
        shieldTransform.Position = Node.ScreenToWorld(ScreenSpace.ToScreen(onWheel, wheelCamera));
        shieldTransform.Restart();
        yield return shieldTransform.MoveTo(destPosition, FlightSeconds).Eased(Ease.Linear);
        yield return Wait.Seconds(0.1f);

        bool surplus = energy >= 1;
        PlayAt(surplus ? _shieldCrashGO : _shieldEffectGO, destPosition);
        AudioPlayer.Play(surplus ? "ShieldToFrame.mp3" : "InsetBoard.mp3");
        Shake();
        shieldTransform.SetActive(false);
        Refresh();

        if (surplus)
        {
            PlayAt(_shieldExpoGO, destPosition);
            EventCenter.Invoke(EventNames.WheelShieldToSpin, energy);
        }
        else
        {
            AudioPlayer.Play("ShiledGainSucces.mp3");
            ShortCutManager.CheckEnergy();
        }
        if (before < now) EventCenter.Invoke(EventNames.GetShield);
    }

    private void Shake()
    {
        Tween.StopAll(_frame);
        _frame.LocalScale = Vector3.One;
        _frame.ShakeScale(new Vector3(0.05f), 0.8f, randomness: 0);
    }

    private IEnumerator ShieldBroken()
    {
        if (shieldDisplay.ElementAtOrDefault(Global.islandData.shield) is not { } slot) yield break;
        var animator = slot.Node.Require<Animator>();
        animator.Enabled = true;
        animator.Play("Whole");
        animator.SetInt("Status", 1);
        yield return Wait.Seconds(1);
        animator.SetInt("Status", 0);
        animator.Enabled = false;
        slot.Node.LocalScale = Vector3.One;
        slot.Node.LocalEuler = Vector3.Zero;
        Refresh();
    }
}
