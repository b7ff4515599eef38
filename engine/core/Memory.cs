using System.Runtime;

namespace Tidewarden.Engine;

/// <summary>A game that allocates nothing never collects by itself, so what loading leaves behind would stay for ever.</summary>
public static class Memory
{
    private const long BytesBetweenTidyings = 512 * 1024;
    private const long MostGrowth = 12 * 1024 * 1024;
    private const float LongestCompaction = 0.2f;

    private static long _allocatedAtTidying;

    /// <summary>How small the heap has been since the last sweep. Null until the login has ended: what a start loads stays.</summary>
    private static long? _leastHeap;

    // Else the runtime now and then makes a small collection into one of the whole heap, with all threads stopped.
    static Memory() => GCSettings.LatencyMode = GCLatencyMode.SustainedLowLatency;

    /// <summary>
    /// For the spare time after a frame. A collection stops all threads for as long as it has young objects to move: left to itself it
    /// comes in the middle of a frame, and after a whole load. Large objects grow old at once, so what a load leaves of them needs a sweep.
    /// </summary>
    internal static void Tidy()
    {
        long allocated = GC.GetTotalAllocatedBytes();
        if (allocated - _allocatedAtTidying < BytesBetweenTidyings) return;
        _allocatedAtTidying = allocated;
        long heap = GC.GetTotalMemory(forceFullCollection: false);
        if (heap < _leastHeap) _leastHeap = heap;
        if (heap - _leastHeap > MostGrowth)
        {
            _leastHeap = heap;
            Sweep();
        }
        else
        {
            GC.Collect(1, GCCollectionMode.Forced, blocking: false);
        }
    }

    /// <summary>Collects beside the running game. Textures and meshes give their graphics memory back when they are collected.</summary>
    public static void Sweep()
    {
        if (GameWindow.IsOpen) GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
    }

    /// <summary>
    /// Moves together what stays, and gives the room between back to the system. Everything but the sound stands still for some frames, so
    /// only where nothing is seen to move.
    /// </summary>
    public static void Compact()
    {
        if (!GameWindow.IsOpen) return;
        Speaker.PlayAhead(LongestCompaction);
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        Speaker.MixAgain();
        NativeHeap.Trim();
        _leastHeap = GC.GetTotalMemory(forceFullCollection: false);
    }

    /// <summary>Between two games of one process: gives all that the first has left back to the system, and takes its time for it.</summary>
    public static void GiveBack()
    {
        GC.Collect();
        GC.WaitForPendingFinalizers();
        if (GameWindow.IsOpen) GpuLeftovers.Free();
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        NativeHeap.Trim();
    }
}
