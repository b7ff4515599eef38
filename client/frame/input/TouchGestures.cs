namespace Tidewarden.Client;

/// <summary>The taps, drags and swipes that the game may answer: those of the engine, but none that begins or ends while input is off.</summary>
public sealed class TouchGestures : Component
{
    private Gesture? _drag;
    private bool _sawBeginning;
    private double _onSince;

    public event Action<Gesture>? Dragged;

    /// <summary>Also when input goes off in the middle of a drag.</summary>
    public event Action<Gesture>? DragEnded;
    public event Action<Gesture>? Swiped;
    public event Action<Gesture>? Tapped;

    protected override void OnEnable()
    {
        _onSince = Clock.Uptime;
        Gestures.DragBegan += OnDragBegan;
        Gestures.Dragged += OnDragged;
        Gestures.DragEnded += OnDragEnded;
        Gestures.Swiped += OnSwiped;
        Gestures.Tapped += OnTapped;
    }

    protected override void OnDisable()
    {
        Gestures.DragBegan -= OnDragBegan;
        Gestures.Dragged -= OnDragged;
        Gestures.DragEnded -= OnDragEnded;
        Gestures.Swiped -= OnSwiped;
        Gestures.Tapped -= OnTapped;
        _sawBeginning = false;
        if (_drag is { } cut) OnDragEnded(cut);
    }

    private void OnDragBegan(Gesture gesture)
    {
        _drag = gesture;
        _sawBeginning = true;
    }

    // What has just closed a dialog is no tap on what lies behind.
    private void OnTapped(Gesture gesture)
    {
        if (Clock.Uptime - gesture.Seconds > _onSince) Tapped?.Invoke(gesture);
    }

    private void OnDragged(Gesture gesture)
    {
        if (_drag == null) return;
        _drag = gesture;
        Dragged?.Invoke(gesture);
    }

    private void OnDragEnded(Gesture gesture)
    {
        if (_drag == null) return;
        _drag = null;
        DragEnded?.Invoke(gesture);
    }

    private void OnSwiped(Gesture gesture)
    {
        if (_sawBeginning) Swiped?.Invoke(gesture);
    }
}
