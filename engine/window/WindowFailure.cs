using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Tidewarden.Engine;

/// <summary>
/// The window library carries on after it has failed to reach the display or OpenGL, and crashes. Its log line is the last moment
/// at which the player can be told why.
/// </summary>
internal static unsafe class WindowFailure
{
    public const string Line = "The window cannot be opened: the game needs a display with OpenGL 3.3.";

    private static readonly string[] Signs = ["Failed to initialize", "Failed to create context", "Failed to create OpenGL", "not support OpenGL"];

    /// <summary>Ends the program with <see cref="Line"/> if opening fails beyond return.</summary>
    public static void Guard(Action open)
    {
        Raylib.SetTraceLogCallback(&OnLog);
        open();
        Raylib.SetTraceLogCallback(null);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void OnLog(int level, sbyte* format, sbyte* arguments)
    {
        string line = Logging.GetLogMessage((nint)format, (nint)arguments);
        Log.Warning(line);
        if (!Signs.Any(line.Contains)) return;
        Console.Error.WriteLine(Line);
        Environment.Exit(1);
    }
}
