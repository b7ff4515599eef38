namespace Tidewarden.Client;

/// <summary>A tip that pops up, and goes at the next touch anywhere. In the template its node is switched off.</summary>
public sealed class TapShowItem : Component
{
    [Bound] private float _scaleTweenGap = 0.4f;

    /// <summary>Seconds after which it goes by itself; 0 for never.</summary>
    [Bound] private float _autoHideTime;

    private Vector3? _orignScale;
    private Action? _onTapEmpty;
    private Tween? _autoHide;
    private bool _isFullyShown, _isTouched;

    public bool IsShowing() => this.Alive() is not null && Node.Active && Node.LocalScale != Vector3.Zero;

    /// <param name="onTapEmpty">Called in place of hiding, in every frame of a touch.</param>
    public void Show(Action? onTapEmpty = null, Action? onShowDone = null)
    {
        if (IsShowing()) return;
        _orignScale ??= Node.LocalScale;
        _onTapEmpty = onTapEmpty;
        Interrupt();
        Node.SetActive(true);
        Node.LocalScale = Vector3.Zero;
        Node.ScaleTo(_orignScale.Value, _scaleTweenGap)
            .Eased(Ease.OutBack)
            .OnComplete(() => _isFullyShown = true)
            .OnComplete(onShowDone);
        if (_autoHideTime > 0) _autoHide = Tween.After(_autoHideTime, Hide).For(this);
    }

    public void Hide()
    {
        _orignScale ??= Node.LocalScale;
        Interrupt();
        Node.ScaleTo(0, _scaleTweenGap).Eased(Ease.InBack).OnComplete(() => Node.SetActive(false));
    }

    public void HideImmediately()
    {
        Interrupt();
        Node.SetActive(false);
    }

    protected override void Update()
    {
        if (!_isFullyShown) return;

        // A finger that came down while the tip still grew was the second half of the double click that has called it.
        _isTouched = Input.PointerPressed || (_isTouched && Input.PointerHeld);
        if (!_isTouched) return;
        if (_onTapEmpty is null) Hide();
        else _onTapEmpty();
    }

    private void Interrupt()
    {
        _isFullyShown = false;
        _isTouched = false;
        _autoHide?.Stop();
        Tween.StopAll(Node);
    }
}
