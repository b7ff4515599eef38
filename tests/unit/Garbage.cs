namespace Tidewarden.UnitTests;

public static class Garbage
{
    /// <summary>
    /// The bytes that steady work allocates. The runtime now and then allocates for itself on the same thread, so work that seems to
    /// have allocated is measured once more.
    /// </summary>
    public static long Of(Action work) => Measure(work) == 0 ? 0 : Measure(work);

    private static long Measure(Action work)
    {
        long before = GC.GetAllocatedBytesForCurrentThread();
        work();
        return GC.GetAllocatedBytesForCurrentThread() - before;
    }
}
