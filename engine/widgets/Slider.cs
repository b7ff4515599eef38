namespace Tidewarden.Engine;

/// <summary>A number chosen by pressing or dragging along a track.</summary>
public sealed class Slider : Widget, IPotentialDragHandler, IDragHandler
{
    private float _value;
    private float _grip;

    public Slider() => Transition = Transition.None;

    /// <summary>Only on a real change, by the pointer or by setting <see cref="Value"/>.</summary>
    public event Action<float>? Changed;

    /// <summary>Is stretched over the chosen share of its parent.</summary>
    [Bound] public Node? Fill { get; set; }

    /// <summary>Is anchored at the chosen share of its parent, which is thereby the track.</summary>
    [Bound] public Node? Handle { get; set; }

    [Bound] public float Min { get; set { field = value; Show(); } }
    [Bound] public float Max { get; set { field = value; Show(); } } = 1;

    [Bound]
    public float Value
    {
        // Limited when it is read, so that a template may give the value before the range.
        get => Math.Clamp(_value, Min, Math.Max(Min, Max));
        set
        {
            float before = Value;
            SetSilently(value);
            if (Value != before) Changed?.Invoke(Value);
        }
    }

    /// <summary>The value as 0 to 1.</summary>
    public float Share
    {
        get => Max > Min ? (Value - Min) / (Max - Min) : 0;
        set => Value = float.Lerp(Min, Max, Math.Clamp(value, 0, 1));
    }

    public void SetSilently(float value)
    {
        _value = value;
        Show();
    }

    public override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        if (!IsUsable) return;
        // Taken by its handle it does not jump; pressed anywhere else it does.
        _grip = Handle != null && Handle.EnsureRect().Area.Contains(pointer.LocalIn(Handle)) ? ShareAt(pointer) - Share : 0;
        if (_grip == 0) OnDrag(pointer);
    }

    public void OnPotentialDrag(PointerEvent pointer) => pointer.UsesDragThreshold = false;

    public void OnDrag(PointerEvent pointer)
    {
        if (IsUsable) Share = ShareAt(pointer) - _grip;
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        Show();
    }

    private float ShareAt(PointerEvent pointer)
    {
        Node track = (Handle ?? Fill)?.Parent ?? Node;
        Box area = track.EnsureRect().Area;
        return (pointer.LocalIn(track).X - area.Left) / Math.Max(1, area.Width);
    }

    private void Show()
    {
        if (!IsRunning) return;
        if (Fill != null) Anchor(Fill.EnsureRect(), 0, Share);
        if (Handle != null) Anchor(Handle.EnsureRect(), Share, Share);
    }

    private static void Anchor(Rect rect, float from, float to)
    {
        rect.AnchorMin = rect.AnchorMin with { X = from };
        rect.AnchorMax = rect.AnchorMax with { X = to };
    }
}
