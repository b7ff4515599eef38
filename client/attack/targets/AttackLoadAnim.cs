namespace Tidewarden.Client;

/// <summary>The head and name on the target panel: they go while an island loads, and fade in with the new one.</summary>
public sealed class AttackLoadAnim : Component
{
    private const float FadeSeconds = 1;

    [Bound] public Image head = null!;
    [Bound] public Node headEffect = null!;
    [Bound] public Node nick = null!;

    public bool showEffect;

    public void OnHideInfo()
    {
        Tween.StopAll(head);
        showEffect = true;
        head.Alpha = 0;
        nick.SetActive(false);
        headEffect.SetActive(false);
    }

    public void OnShowInfo()
    {
        headEffect.SetActive(showEffect);
        if (showEffect) head.FadeTo(1, FadeSeconds);
        else head.Alpha = 1;
        nick.SetActive(true);
    }

    protected override void Awake() => headEffect.SetActive(false);

    protected override void OnEnable() => showEffect = false;

    /// <summary>It would play again when the panel comes back.</summary>
    protected override void OnDisable() => headEffect.SetActive(false);
}
