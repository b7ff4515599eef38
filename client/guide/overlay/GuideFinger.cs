namespace Tidewarden.Client;

/// <summary>
/// The hand that taps a target, or holds it down, and follows it over the screen. It is not seen while something else lies over the target:
/// a window, another page.
/// </summary>
public sealed class GuideFinger : TimedHint
{
    private const float VoiceDelay = 0.5f, FromAbove = 110, FromTheRight = 60;
    private const int GlanceEveryFrames = 6;

    [Bound] private Node _content = null!;
    [Bound] private HighLightMask _highlightMask = null!;
    [Bound] private Node _longPressContent = null!;
    [Bound] private float _ingerScale = 1.5f;

    private bool _isFinger = true, _isCovered;
    private CameraStatus? _view;

    public GuideTarget? target
    {
        get;
        set
        {
            field = value;
            LateUpdate();
        }
    }

    /// <summary>How the hand is turned: it points from below, but from above or from the right where it has no room below the target.</summary>
    public static Quaternion GetRotation(GuideTargetID fingerKey) => Maths.Euler(new Vector3(0, 0, fingerKey switch
    {
        GuideTargetID.NaviWheel or GuideTargetID.NaviBuild or GuideTargetID.UnionButton or GuideTargetID.MainGuardCardBtn => FromAbove,
        GuideTargetID.ConfirmButton => FromTheRight,
        _ => 0,
    }));

    public void ShowFinger(GuideTargetID fingerKey, float showDelay) => Point(fingerKey, showDelay, isFinger: true);

    public void ShowFingerSyn(GuideTargetID fingerKey, float showDelay) => ShowFinger(fingerKey, showDelay);

    public void ShowLongPress(GuideTargetID fingerKey, float showDelay) => Point(fingerKey, showDelay, isFinger: false);

    public void ShowHighlightMask(bool isShow) => _highlightMask.Node.SetActive(isShow);

    public void PlayAudio(string name) => GuideAudioPlayer.Instance.PlayAudio(name, VoiceDelay);

    /// <summary>Shows the hand at once and lets it beckon, for a player who has pressed somewhere else.</summary>
    internal void Beckon()
    {
        if (hidden) return;
        if (!visible) Show(0);
        Node hand = (_isFinger ? _content : _longPressContent).Children[0];
        if (!Tween.AnyOn(hand)) hand.PunchScale(new Vector3(0.3f), 0.4f, vibrato: 1);
    }

    // The highlight mask goes with the hand, or it would cover the other mask's hole in a later step that has no hand.
    public override void Hide()
    {
        base.Hide();
        _highlightMask.SetTarget(null);
    }

    protected override void Present(bool shown)
    {
        shown &= target is { transform.IsDestroyed: false };
        if (shown && Time.Frame % GlanceEveryFrames == 0) _isCovered = target!.IsCovered(_view);
        shown &= !_isCovered;
        _content.SetActive(shown && _isFinger);
        _longPressContent.SetActive(shown && !_isFinger);
    }

    protected override void LateUpdate()
    {
        if (visible && target is { transform.IsDestroyed: false })
            PlaceOn(_isFinger ? _content : _longPressContent, target.transform, target.screenOffset.WithZ(), _ingerScale, offsetOnScreen: true);
    }

    private void Point(GuideTargetID key, float showDelay, bool isFinger)
    {
        (isFinger ? _content : _longPressContent).LocalRotation = GetRotation(key);
        _isFinger = isFinger;
        _isCovered = false;
        _view = Global.Camera?.Status;
        target = GuideMgr.Instance.GetTarget(key);
        _highlightMask.SetTarget(target?.rectTransform);
        Show(showDelay);
    }
}
