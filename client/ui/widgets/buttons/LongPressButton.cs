namespace Tidewarden.Client;

/// <summary>A button that also tells how it is held. Its click comes as any button's does, also after a long press.</summary>
public sealed class LongPressButton : Button
{
    /// <summary>Held for more seconds than this, a press is a long one.</summary>
    [Bound] public float DurationThreshold = 1;

    private double _timePressStarted;
    private bool _longPressTriggered;

    public event Action? OnFingerDown;

    /// <summary>When the finger is lifted, and also when it slides off.</summary>
    public event Action? OnFingerUp;

    /// <summary>With the seconds held, in every frame until the press is a long one.</summary>
    public event Action<float>? OnPressing;
    public event Action? OnLongPress;

    public bool IsPointerDown { get; private set; }

    /// <summary>The finger was lifted without having slid off.</summary>
    public bool CanTriggerClick { get; private set; }

    public override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        _timePressStarted = Time.ExactNow;
        _longPressTriggered = false;
        IsPointerDown = true;
        CanTriggerClick = false;
        OnFingerDown?.Invoke();
    }

    public override void OnPointerUp(PointerEvent pointer)
    {
        base.OnPointerUp(pointer);
        CanTriggerClick = IsPointerDown;
        IsPointerDown = false;
        OnFingerUp?.Invoke();
    }

    // A lifted finger also leaves the button, which is no news.
    public override void OnPointerExit(PointerEvent pointer)
    {
        base.OnPointerExit(pointer);
        if (!IsPointerDown) return;
        IsPointerDown = CanTriggerClick = false;
        OnFingerUp?.Invoke();
    }

    // A button hidden under the finger never hears of the release.
    protected override void OnDisable()
    {
        base.OnDisable();
        IsPointerDown = false;
    }

    protected override void Update()
    {
        if (!IsPointerDown || _longPressTriggered) return;
        float held = (float)(Time.ExactNow - _timePressStarted);
        _longPressTriggered = held > DurationThreshold;
        if (_longPressTriggered) OnLongPress?.Invoke();
        else OnPressing?.Invoke(held);
    }
}
