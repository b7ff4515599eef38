namespace Tidewarden.Client;

/// <summary>A figure that fades in and talks whenever it is switched on. Its skeleton rests in "1" and talks in "2".</summary>
public sealed class GuideRole : Component
{
    private const string Resting = "1", Talking = "2";

    private Skeleton skeleton => field ??= Node.Require<Skeleton>();

    public void Hide()
    {
        Tween.StopAll(skeleton);
        skeleton.Color = skeleton.Color.WithAlpha(0);
        skeleton.Enabled = false;
    }

    protected override void Awake() => skeleton.SetMix(Resting, Talking, 0.1f);

    protected override void OnEnable()
    {
        Hide();
        skeleton.Enabled = true;
        skeleton.FadeTo(1, 0.3f).Delayed(0.2f);
        skeleton.Play(Talking, loop: true);
    }
}
