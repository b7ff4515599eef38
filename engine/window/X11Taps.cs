using System.Runtime.InteropServices;

namespace Tidewarden.Engine;

/// <summary>
/// Under X a touchpad's tap or a remote desktop's click can press and release in the same instant, which the window library
/// folds into nothing. So we look at the waiting events before it takes them.
/// </summary>
internal static unsafe class X11Taps
{
    private const int ButtonPress = 4;
    private const nint ButtonMask = 1 << 2 | 1 << 3;
    private const int MostEvents = 32;

    private static readonly nint Display = FindDisplay();

    /// <summary>How many presses of the left button are waiting; 0 on other window systems.</summary>
    public static int CountWaiting()
    {
        if (Display == 0) return 0;
        ButtonEvent* events = stackalloc ButtonEvent[MostEvents];
        int count = 0, presses = 0;
        while (count < MostEvents && XCheckMaskEvent(Display, ButtonMask, events + count) != 0) count++;
        while (count-- > 0)
        {
            if (events[count] is { Type: ButtonPress, Button: 1 }) presses++;
            _ = XPutBackEvent(Display, events + count);
        }

        return presses;
    }

    private static nint FindDisplay() =>
        OperatingSystem.IsLinux() && Environment.Is64BitProcess && Gl.Find("glXGetCurrentDisplay") is not 0 and var current
            ? ((delegate* unmanaged<nint>)current)()
            : 0;

    [DllImport("libX11.so.6")]
    private static extern int XCheckMaskEvent(nint display, nint mask, ButtonEvent* found);

    [DllImport("libX11.so.6")]
    private static extern int XPutBackEvent(nint display, ButtonEvent* taken);

    [StructLayout(LayoutKind.Explicit, Size = 192)]
    private struct ButtonEvent
    {
        [FieldOffset(0)] public int Type;
        [FieldOffset(84)] public uint Button;
    }
}
