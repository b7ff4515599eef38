namespace Tidewarden.Client;

/// <summary>A gift on the chime, with its moods.</summary>
public sealed class WindbellGift : Component
{
    private const string Idle = "daiji", Fear = "jingya", Laugh = "xiao", Cry = "ku";
    private const int MostLoops = 5;
    private const float MixSeconds = 0.2f, AppearSeconds = 0.5f;

    [Bound] public Skeleton skeletonAnimation = null!;

    private Vector3 initScale;
    private int _loops;

    /// <param name="animation">It grows out of nothing, after a delay.</param>
    public void OnAppear(bool animation, float delay)
    {
        Node figure = skeletonAnimation.Node;
        Tween.StopAll(figure);
        figure.LocalScale = animation ? Vector3.Zero : initScale;
        if (animation) figure.ScaleTo(initScale, AppearSeconds).Eased(Ease.OutBack).Delayed(delay);
    }

    public void PlayFear() => Play(Fear);

    public void PlayLaugh() => Play(Laugh);

    public void PlayCry() => Play(Cry);

    public void PlayStandBy() => Play(Idle);

    protected override void Awake()
    {
        initScale = skeletonAnimation.Node.LocalScale;
        (string From, string To)[] changes =
            [(Idle, Fear), (Fear, Idle), (Fear, Cry), (Fear, Laugh), (Cry, Fear), (Cry, Idle), (Laugh, Fear), (Laugh, Idle)];
        foreach ((string from, string to) in changes) skeletonAnimation.SetMix(from, to, MixSeconds);
    }

    protected override void OnEnable()
    {
        skeletonAnimation.Completed += OnCompleted;
        PlayStandBy();
    }

    protected override void OnDisable() => skeletonAnimation.Completed -= OnCompleted;

    private void Play(string animation)
    {
        _loops = 0;
        skeletonAnimation.Play(animation, loop: true);
    }

    private void OnCompleted(SkeletonPlay play)
    {
        _loops++;
        if (_loops >= MostLoops && play.Animation.Name is Laugh or Cry) PlayStandBy();
    }
}
