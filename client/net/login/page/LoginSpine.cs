namespace Tidewarden.Client;

/// <summary>The login page's animation: an opening, then a loop. It stands still until it is played.</summary>
public sealed class LoginSpine : Component
{
    [Bound] private Skeleton? _skeleton;
    [Bound] private Skeleton? _effectSkeleton;
    [Bound] private float _startTimeScale;
    [Bound] private float _endTimeScale = 1;
    [Bound] private float _timeScaleDuration = 0.4f;
    [Bound] private string _startAnimName = "";
    [Bound] private string _loopAnimName = "";
    [Bound] private string _audioName = "";
    [Bound] private Node? _objLogoImage;

    /// <summary>A 3D scene with its own camera, which stands behind the page for as long as this is shown.</summary>
    [Bound] private Template? _scenery;

    private Node? _shownScenery;

    /// <summary>Seconds that the page leaves to the opening before it shows buttons or logs in.</summary>
    [Bound] public float StartWaitTime { get; set; } = 2;

    [Bound] public bool FadeOutEnabled { get; set; } = true;

    [Bound] public float ButtonOffsetY { get; set; }

    [Bound] public float LoadingOffsetY { get; set; }

    public IEnumerator PlayAnimation()
    {
        if (_skeleton is not { } skeleton) yield break;
        if (_startAnimName != "")
        {
            if (_audioName != "") AudioPlayer.Play(_audioName);
            skeleton.Play(_startAnimName);
            skeleton.Speed = _startTimeScale;
        }

        Tween speedUp = Tween.To(skeleton.Speed, _endTimeScale, _timeScaleDuration, speed => skeleton.Speed = speed).For(this);
        yield return skeleton.RoundEnd();
        speedUp.Stop();
        skeleton.Play(_loopAnimName, loop: true);
        skeleton.Speed = 1;
    }

    public void SetSpineAlpha(float alpha)
    {
        _skeleton?.Color = _skeleton.Color with { A = alpha };
        _effectSkeleton?.Color = _effectSkeleton.Color with { A = alpha };
    }

    /// <summary>Puts the logo in the middle, at four fifths of the screen's height.</summary>
    public void RectifyPosByCamera()
    {
        if (_objLogoImage is not { Parent: { } parent } logo) return;
        Node.GetAbove<Canvas>()?.Place();
        logo.LocalPosition = new Vector3(parent.ScreenToLocal(Utils.GetResolution() * new Vector2(0.5f, 0.8f)), 0);
    }

    protected override void OnEnable()
    {
        _skeleton?.Speed = 0;
        _shownScenery = _scenery?.Instantiate();
        _shownScenery?.KeptAcrossScenes = true;
    }

    protected override void OnDisable()
    {
        _shownScenery.Alive()?.SetActive(false);
        _shownScenery.Alive()?.Destroy();
    }
}
