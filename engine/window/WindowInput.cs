using Raylib_cs;

namespace Tidewarden.Engine;

/// <summary>Feeds <see cref="Input"/> from the window.</summary>
internal static class WindowInput
{
    private static readonly List<Key> Held = [];

    private static Vector2 Pointer
    {
        get
        {
            Vector2 share = Raylib.GetMousePosition() / new Vector2(Raylib.GetScreenWidth(), Raylib.GetScreenHeight());
            return (new Vector2(share.X, 1 - share.Y) * Screen.WindowPixels - Screen.PixelArea.Min) / Screen.PixelsPerPoint;
        }
    }

    /// <summary>Takes the window's events.</summary>
    public static void Poll()
    {
        int taps = X11Taps.CountWaiting();
        Raylib.PollInputEvents();
        bool held = Raylib.IsMouseButtonDown(MouseButton.Left);
        for (int i = held ? 1 : 0; i < taps; i++)
        {
            Input.FeedPointer(Pointer, false);
            Input.FeedPointer(Pointer, true);
        }

        if (taps > 0) Input.FeedPointer(Pointer, false);
        Input.FeedPointer(Pointer, held);
        Input.FeedWheel(Raylib.GetMouseWheelMove());
        for (int character; (character = Raylib.GetCharPressed()) != 0;) Input.FeedText(char.ConvertFromUtf32(character));
        for (Key key; (key = (Key)Raylib.GetKeyPressed()) != 0;)
        {
            Input.FeedKey(key, true);
            if (!Held.Contains(key)) Held.Add(key);
        }

        for (int i = Held.Count - 1; i >= 0; i--)
        {
            if (Raylib.IsKeyPressedRepeat((KeyboardKey)Held[i])) Input.FeedKey(Held[i], true);
            if (Raylib.IsKeyDown((KeyboardKey)Held[i])) continue;
            Input.FeedKey(Held[i], false);
            Held.RemoveAt(i);
        }
    }
}
