using System.Runtime.InteropServices;

namespace Tidewarden.Engine;

/// <summary>
/// A second OpenGL context that shares textures and buffers with the window's, for another thread. Software graphics clears a new
/// texture in one call that cannot be divided, a fifth of a second for the large atlas. The window library offers no such context, so
/// we ask the window system; so far only X.
/// </summary>
internal sealed unsafe class SideContext(nint display, nint context) : IDisposable
{
    private const string Glx = "libGL.so.1", X11 = "libX11.so.6";
    private const int ScreenNumber = 0x800C, ConfigId = 0x8013, MajorVersion = 0x2091, MinorVersion = 0x2092, Profile = 0x9126, Core = 1;

    /// <summary>Call it before the window opens. Up to version 1.7, X's library crashes now and then when two threads use it unannounced.</summary>
    public static void AnnounceThreads()
    {
        if (OperatingSystem.IsLinux() && NativeLibrary.TryLoad(X11, out nint library)
            && NativeLibrary.TryGetExport(library, "XInitThreads", out nint announce))
            _ = ((delegate* unmanaged<int>)announce)();
    }

    /// <summary>On the window's thread. Null where there is none to be had.</summary>
    public static SideContext? TryCreate()
    {
        nint shared = OperatingSystem.IsLinux() && Gl.Find(nameof(glXGetCurrentContext)) != 0 ? glXGetCurrentContext() : 0;
        if (shared == 0) return null;
        nint display = glXGetCurrentDisplay();

        // Unless somebody takes them, X ends the process for a request that the driver refuses.
        nint handler = XSetErrorHandler((nint)(delegate* unmanaged<nint, nint, int>)&IgnoreError);
        nint context = CreateLike(display, shared);
        bool works = context != 0 && WorksWithoutWindow(display, context, shared);
        if (context != 0 && !works) glXDestroyContext(display, context);
        _ = XSync(display, 0);
        _ = XSetErrorHandler(handler);
        return works ? new SideContext(display, context) : null;
    }

    /// <summary>From now on the calling thread's OpenGL calls go to this context.</summary>
    public void Enter() => _ = glXMakeContextCurrent(display, 0, 0, context);

    /// <summary>On the thread that entered it.</summary>
    public void Dispose()
    {
        _ = glXMakeContextCurrent(display, 0, 0, 0);
        glXDestroyContext(display, context);
    }

    private static nint CreateLike(nint display, nint shared)
    {
        int screen, id, count;
        var create = (delegate* unmanaged<nint, nint, nint, int, int*, nint>)glXGetProcAddressARB("glXCreateContextAttribsARB");
        if (create is null || glXQueryContext(display, shared, ScreenNumber, &screen) != 0 || glXQueryContext(display, shared, ConfigId, &id) != 0)
            return 0;

        int* same = stackalloc[] { ConfigId, id, 0 };
        int* version = stackalloc[] { MajorVersion, 3, MinorVersion, 3, Profile, Core, 0 };
        nint* configs = glXChooseFBConfig(display, screen, same, &count);
        if (configs is null) return 0;
        nint context = count > 0 ? create(display, configs[0], shared, 1, version) : 0;
        _ = XFree(configs);
        return context;
    }

    private static bool WorksWithoutWindow(nint display, nint context, nint shared)
    {
        nint window = glXGetCurrentDrawable();
        bool works = glXMakeContextCurrent(display, 0, 0, context) != 0;
        _ = glXMakeContextCurrent(display, window, window, shared);
        return works;
    }

    [UnmanagedCallersOnly]
    private static int IgnoreError(nint display, nint error) => 0;

    [DllImport(Glx)]
    private static extern nint glXGetCurrentContext();

    [DllImport(Glx)]
    private static extern nint glXGetCurrentDisplay();

    [DllImport(Glx)]
    private static extern nint glXGetCurrentDrawable();

    [DllImport(Glx)]
    private static extern nint glXGetProcAddressARB(string name);

    [DllImport(Glx)]
    private static extern int glXQueryContext(nint display, nint context, int attribute, int* value);

    [DllImport(Glx)]
    private static extern nint* glXChooseFBConfig(nint display, int screen, int* attributes, int* count);

    [DllImport(Glx)]
    private static extern int glXMakeContextCurrent(nint display, nint draw, nint read, nint context);

    [DllImport(Glx)]
    private static extern void glXDestroyContext(nint display, nint context);

    [DllImport(X11)]
    private static extern nint XSetErrorHandler(nint handler);

    [DllImport(X11)]
    private static extern int XSync(nint display, int discard);

    [DllImport(X11)]
    private static extern int XFree(void* memory);
}
