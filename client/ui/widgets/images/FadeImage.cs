namespace Tidewarden.Client;

/// <summary>Fades the image beside it in and out. A fade can be turned round at any time.</summary>
public sealed class FadeImage : Component
{
    [Bound] public float duration = 0.3f;

    /// <summary>The fades switch the node on and off.</summary>
    [Bound] public bool autoActive = true;
    [Bound] public float minAlpha, maxAlpha = 1;
    [Bound] private bool _visible;

    private Tween? _tween;
    private bool _isSet;

    /// <summary>Setting it shows or hides at once, and always switches the node.</summary>
    public bool Visible
    {
        get => _visible;
        set
        {
            _visible = value;
            _isSet = true;
            _tween?.Stop();
            Image.Alpha = value ? maxAlpha : minAlpha;
            Node.SetActive(value);
        }
    }

    private Image Image => field ??= Node.Require<Image>();

    public void FadeIn() => Fade(true);

    public void FadeOut() => Fade(false);

    protected override void Awake()
    {
        if (!_isSet) Visible = _visible;
    }

    private void Fade(bool visible)
    {
        if (_visible == visible) return;
        // A node that begins switched off awakes only now, and must not skip its first fade.
        if (!_isSet) Image.Alpha = _visible ? maxAlpha : minAlpha;
        _visible = visible;
        _isSet = true;
        if (visible && autoActive) Node.SetActive(true);
        _tween?.Stop();
        _tween = Image.FadeTo(visible ? maxAlpha : minAlpha, duration).OnComplete(() =>
        {
            if (autoActive && !visible) Node.SetActive(false);
        });
    }
}
