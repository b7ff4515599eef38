namespace Tidewarden.Client;

/// <summary>The drags and swipes that the game may answer: those of the engine, but none that begins or ends while input is off.</summary>
public sealed class TouchGestures : Component
{
    private Gesture? _drag;
    private bool _sawBeginning;

    public event Action<Gesture>? Dragged;

    /// <summary>Also when input goes off in the middle of a drag.</summary>
    public event Action<Gesture>? DragEnded;
    public event Action<Gesture>? Swiped;

    protected override void OnEnable()
    {
        Gestures.DragBegan += OnDragBegan;
        Gestures.Dragged += OnDragged;
        Gestures.DragEnded += OnDragEnded;
        Gestures.Swiped += OnSwiped;
    }

    protected override void OnDisable()
    {
        Gestures.DragBegan -= OnDragBegan;
        Gestures.Dragged -= OnDragged;
        Gestures.DragEnded -= OnDragEnded;
        Gestures.Swiped -= OnSwiped;
        _sawBeginning = false;
        if (_drag is { } cut) OnDragEnded(cut);
    }

    private void OnDragBegan(Gesture gesture) => (_drag, _sawBeginning) = (gesture, true);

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
