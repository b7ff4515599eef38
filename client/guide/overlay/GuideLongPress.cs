namespace Tidewarden.Client;

/// <summary>The hand that holds a target down, for use outside the overlay. It belongs on an overlay canvas.</summary>
public sealed class GuideLongPress : TimedHint
{
    private const float VoiceDelay = 0.5f;

    [Bound] private Node _content = null!;
    [Bound] private float _ingerScale = 1.5f;

    public GuideTarget? target { get; set; }

    public void ShowFinger(GuideTargetID fingerKey, float showDelay)
    {
        target = GuideMgr.Instance.GetTarget(fingerKey);
        Show(showDelay);
    }

    public void ShowFingerSyn(GuideTargetID fingerKey, float showDelay) => ShowFinger(fingerKey, showDelay);

    public void PlayAudio(string name) => GuideAudioPlayer.Instance.PlayAudio(name, VoiceDelay);

    protected override void Present(bool shown) => _content.SetActive(shown && target is { transform.IsDestroyed: false });

    protected override void LateUpdate()
    {
        if (visible && target is { transform.IsDestroyed: false })
            PlaceOn(_content, target.transform, target.screenOffset.WithZ(), _ingerScale);
    }
}
