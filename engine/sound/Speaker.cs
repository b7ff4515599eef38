using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Tidewarden.Engine;

/// <summary>The sound device. Until it is opened, and on a machine without one, every source behaves as ever, only silently.</summary>
public static class Speaker
{
    private const int PlayedKept = 1000;

    /// <summary>What raylib leaves of a stream that is panned to the middle.</summary>
    private const float CentreLevel = 0.6875f;

    private static AudioStream _stream;
    private static bool _open;

    static Speaker()
    {
        World.Resetting += Reset;
        Application.PauseChanged += paused => Mixer?.Paused = paused;
        Application.Quitting += Close;
    }

    /// <summary>Names of the clips that were started, oldest first, heard or not. The last thousand at least; tests may clear it.</summary>
    public static List<string> Played { get; } = [];

    /// <summary>Null while nobody listens.</summary>
    internal static Mixer? Mixer { get; set; }

    /// <summary>False when the machine has no sound device; that is no error.</summary>
    public static unsafe bool Open()
    {
        if (_open) return true;
        Raylib.InitAudioDevice();
        if (!Raylib.IsAudioDeviceReady()) return false;

        _open = true;
        Mixer = new Mixer();
        _stream = Raylib.LoadAudioStream(Mixer.SampleRate, 32, 2);
        Raylib.SetAudioStreamCallback(_stream, &Fill);
        Raylib.SetAudioStreamVolume(_stream, 1 / CentreLevel);
        Raylib.PlayAudioStream(_stream);
        // The device's thread must not call into a runtime that is shutting down.
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Close();
        return true;
    }

    public static void Close()
    {
        Mixer = null;
        if (!_open) return;
        _open = false;
        Raylib.UnloadAudioStream(_stream);
        Raylib.CloseAudioDevice();
    }

    internal static void NotePlayed(AudioClip clip)
    {
        if (Played.Count == 2 * PlayedKept) Played.RemoveRange(0, PlayedKept);
        Played.Add(clip.Name);
    }

    private static void Reset()
    {
        Played.Clear();
        Mixer?.Paused = false;
        if (!_open) Mixer = null;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static unsafe void Fill(void* buffer, uint frameCount)
    {
        var frames = new Span<Vector2>(buffer, (int)frameCount);
        if (Mixer is { } mixer) mixer.Fill(frames);
        else frames.Clear();
    }
}
