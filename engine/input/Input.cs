namespace Tidewarden.Engine;

/// <summary>
/// Pointer and keys as they are in this frame, whether or not the interface takes input. The window feeds it, and so do tests.
/// </summary>
public static class Input
{
    private static readonly Queue<(Vector2 Position, bool Held)> PointerChanges = [];
    private static readonly Queue<(Key Key, bool Held)> KeyChanges = [];
    private static readonly List<Key> HeldKeys = [];
    private static readonly List<Key> PressedKeys = [];
    private static readonly List<Key> TypedKeyList = [];
    private static Vector2 _fedPosition;
    private static bool _fedHeld;
    private static float _fedWheel;
    private static string _fedText = "";

    /// <summary>In points of the screen.</summary>
    public static Vector2 PointerPosition { get; private set; }

    /// <summary>How far it moved since the frame before; nothing in the frame of a press.</summary>
    public static Vector2 PointerDelta { get; private set; }

    public static bool PointerHeld { get; private set; }

    public static bool PointerPressed { get; private set; }

    public static bool PointerReleased { get; private set; }

    /// <summary>Notches of the mouse wheel in this frame; away from the player is positive.</summary>
    public static float Wheel { get; private set; }

    /// <summary>The characters typed or composed in this frame.</summary>
    public static string TypedText { get; private set; } = "";

    /// <summary>The keys pressed in this frame in their order, and those that repeat because they are held.</summary>
    public static IReadOnlyList<Key> TypedKeys => TypedKeyList;

    public static bool BackPressed => KeyPressed(Key.Escape) && !InputField.TookKeys;

    public static bool ShiftHeld => KeyHeld(Key.LeftShift) || KeyHeld(Key.RightShift);

    /// <summary>The key of shortcuts: control, or command.</summary>
    public static bool ControlHeld => KeyHeld(Key.LeftControl) || KeyHeld(Key.RightControl) || KeyHeld(Key.LeftSuper) || KeyHeld(Key.RightSuper);

    public static bool KeyHeld(Key key) => HeldKeys.Contains(key);

    public static bool KeyPressed(Key key) => PressedKeys.Contains(key);

    /// <summary>Takes effect from the next frame on. Each press and each release gets a frame of its own.</summary>
    public static void FeedPointer(Vector2 position, bool held)
    {
        if (held != _fedHeld) PointerChanges.Enqueue((position, held));
        (_fedPosition, _fedHeld) = (position, held);
    }

    /// <summary>Feeding a held key again repeats it.</summary>
    public static void FeedKey(Key key, bool held) => KeyChanges.Enqueue((key, held));

    public static void FeedKeyStroke(Key key)
    {
        FeedKey(key, true);
        FeedKey(key, false);
    }

    public static void FeedText(string text) => _fedText += text;

    public static void FeedWheel(float notches) => _fedWheel += notches;

    internal static void BeginFrame()
    {
        bool changed = PointerChanges.TryDequeue(out var change);
        Vector2 position = changed ? change.Position : _fedPosition;
        PointerPressed = changed && change.Held;
        PointerReleased = changed && !change.Held;
        if (changed) PointerHeld = change.Held;
        PointerDelta = PointerPressed ? default : position - PointerPosition;
        PointerPosition = position;
        (Wheel, _fedWheel, TypedText, _fedText) = (_fedWheel, 0, _fedText, "");

        PressedKeys.Clear();
        TypedKeyList.Clear();
        // A release waits for the next frame when keys were typed in this one: a shortcut must still find its modifier held.
        while (KeyChanges.TryPeek(out var key) && (key.Held || TypedKeyList.Count == 0))
        {
            KeyChanges.Dequeue();
            if (key.Held) Press(key.Key);
            else HeldKeys.Remove(key.Key);
        }
    }

    internal static void Reset()
    {
        PointerChanges.Clear();
        KeyChanges.Clear();
        HeldKeys.Clear();
        (_fedPosition, _fedHeld, _fedWheel, _fedText, PointerHeld) = (default, false, 0, "", false);
        BeginFrame();
    }

    private static void Press(Key key)
    {
        TypedKeyList.Add(key);
        if (HeldKeys.Contains(key)) return;
        HeldKeys.Add(key);
        PressedKeys.Add(key);
    }
}
