namespace Tidewarden.Engine;

/// <summary>
/// The motion of <see cref="Transition.Press"/>. It is laid over the widget's scale and its face's place:
/// whatever a tween or a layout writes there meanwhile becomes the new rest.
/// </summary>
internal sealed class PressMotion
{
    private const float DownSeconds = 0.06f, UpSeconds = 0.12f;
    private const float Bounce = 0.03f, Shrink = 0.06f;

    private float _down;
    private bool _applied;
    private Vector3 _restScale, _writtenScale;
    private Vector2 _restPlace, _writtenPlace;

    public IEnumerator Down(Widget widget)
    {
        while (_down < 1)
        {
            Apply(widget, Math.Min(1, _down + Time.Delta / DownSeconds), 0);
            yield return null;
        }
    }

    public IEnumerator Up(Widget widget)
    {
        float from = _down;
        for (float t = Time.Delta / UpSeconds; t < 1; t += Time.Delta / UpSeconds)
        {
            Apply(widget, from * Math.Max(0, 1 - 2 * t), Bounce * MathF.Sin(t * MathF.PI));
            yield return null;
        }
        Rest(widget);
    }

    public void Rest(Widget widget)
    {
        if (_applied) Apply(widget, 0, 0);
        _applied = false;
    }

    private void Apply(Widget widget, float down, float bounce)
    {
        _down = down;
        Node node = widget.Node;
        Rect? face = widget.Face.Alive()?.Rect;
        if (!_applied || node.LocalScale != _writtenScale) _restScale = node.LocalScale;
        node.LocalScale = _writtenScale = _restScale * (1 + bounce - (face == null ? Shrink * down : 0));
        if (face != null)
        {
            if (!_applied || face.AnchoredPosition != _writtenPlace) _restPlace = face.AnchoredPosition;
            face.AnchoredPosition = _restPlace - new Vector2(0, widget.Depth * down);
            _writtenPlace = face.AnchoredPosition;
        }
        _applied = true;
    }
}
