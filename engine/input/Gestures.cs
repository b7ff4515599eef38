namespace Tidewarden.Engine;

public enum SwipeDirection { Left, Right, Up, Down }

/// <summary>A movement of the finger, in points of the screen.</summary>
/// <param name="Delta">Of this frame.</param>
public readonly record struct Gesture(Vector2 Start, Vector2 Position, Vector2 Delta, float Seconds)
{
    public Vector2 Total => Position - Start;

    public float Distance => Total.Length();

    public SwipeDirection Direction => MathF.Abs(Total.X) >= MathF.Abs(Total.Y)
        ? Total.X < 0 ? SwipeDirection.Left : SwipeDirection.Right
        : Total.Y < 0 ? SwipeDirection.Down : SwipeDirection.Up;
}

/// <summary>Taps, drags and swipes anywhere on the screen, whatever lies under the finger and whether or not the interface takes input.</summary>
public static class Gestures
{
    private const float ShortestSwipe = 40;

    private static Vector2 _start;
    private static double _startTime;

    public static event Action<Gesture>? DragBegan;

    /// <summary>In each frame of a drag in which the finger moved.</summary>
    public static event Action<Gesture>? Dragged;

    public static event Action<Gesture>? DragEnded;

    /// <summary>After <see cref="DragEnded"/>, when the finger ended far enough from where it began.</summary>
    public static event Action<Gesture>? Swiped;

    /// <summary>The finger was lifted without having dragged.</summary>
    public static event Action<Gesture>? Tapped;

    public static bool IsDragging { get; private set; }

    internal static void Run()
    {
        if (Input.PointerPressed)
        {
            _start = Input.PointerPosition;
            _startTime = Clock.Uptime;
        }

        if (!Input.PointerHeld && !Input.PointerReleased) return;

        var gesture = new Gesture(_start, Input.PointerPosition, Input.PointerDelta, (float)(Clock.Uptime - _startTime));
        if (!IsDragging && gesture.Distance >= PointerDispatch.DragThreshold)
        {
            IsDragging = true;
            Raise(DragBegan, gesture);
        }

        if (!IsDragging && Input.PointerReleased) Raise(Tapped, gesture);
        if (!IsDragging) return;
        if (gesture.Delta != Vector2.Zero) Raise(Dragged, gesture);
        if (!Input.PointerReleased) return;
        IsDragging = false;
        Raise(DragEnded, gesture);
        if (gesture.Distance >= ShortestSwipe) Raise(Swiped, gesture);
    }

    internal static void Reset()
    {
        DragBegan = null;
        Dragged = null;
        DragEnded = null;
        Swiped = null;
        Tapped = null;
        IsDragging = false;
    }

    private static void Raise(Action<Gesture>? listeners, Gesture gesture)
    {
        foreach (Action<Gesture> listener in Delegate.EnumerateInvocationList(listeners)) Log.Guard(listener, gesture);
    }
}
