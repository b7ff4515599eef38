namespace Tidewarden.UnitTests;

public static class Garbage
{
    /// <summary>
    /// The bytes that steady work allocates. Now and then the runtime allocates for itself on the same thread, or a report is sent, so
    /// work that seems to have allocated is measured again.
    /// </summary>
    public static long Of(Action work)
    {
        long bytes = Measure(work);
        for (int more = 0; more < 3 && bytes > 0; more++) bytes = Math.Min(bytes, Measure(work));
        return bytes;
    }

    private static long Measure(Action work)
    {
        long before = GC.GetAllocatedBytesForCurrentThread();
        work();
        return GC.GetAllocatedBytesForCurrentThread() - before;
    }
}
