using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Tidewarden.Engine;

/// <summary>Feeds <see cref="Input"/> from the window.</summary>
internal static unsafe class WindowInput
{
    private static readonly List<Key> Held = [];
    private static bool _hearsButtons;
    private static bool _buttonHeld;

    private static Vector2 Pointer
    {
        get
        {
            Vector2 share = Raylib.GetMousePosition() / new Vector2(Raylib.GetScreenWidth(), Raylib.GetScreenHeight());
            return (new Vector2(share.X, 1 - share.Y) * Screen.WindowPixels - Screen.PixelArea.Min) / Screen.PixelsPerPoint;
        }
    }

    /// <summary>
    /// The library keeps only a button's last state, so a tap that begins and ends between two frames would be lost. Where it lets us
    /// at the window system's own notices, we take those.
    /// </summary>
    public static void Attach()
    {
        if (!NativeLibrary.TryLoad(Raylib.NativeLibName, typeof(Raylib).Assembly, null, out nint library)
            || !NativeLibrary.TryGetExport(library, "glfwGetCurrentContext", out nint currentWindow)
            || !NativeLibrary.TryGetExport(library, "glfwSetMouseButtonCallback", out nint listen)) return;
        nint window = ((delegate* unmanaged[Cdecl]<nint>)currentWindow)();
        ((delegate* unmanaged[Cdecl]<nint, delegate* unmanaged[Cdecl]<nint, int, int, int, void>, nint>)listen)(window, &OnButton);
        _hearsButtons = true;
    }

    /// <summary>Once after each time that the window took its events.</summary>
    public static void Feed()
    {
        Input.FeedPointer(Pointer, _hearsButtons ? _buttonHeld : Raylib.IsMouseButtonDown(MouseButton.Left));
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

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void OnButton(nint window, int button, int action, int modifiers)
    {
        if (button == 0) Input.FeedPointer(Pointer, _buttonHeld = action != 0);
    }
}
