using System.Collections.Concurrent;
using System.Runtime.ExceptionServices;

namespace Tidewarden.Content;

/// <summary>Spreads one large piece of work over the cores. Without it, a build after a change of one file would use only one of them.</summary>
internal static class SideBySide
{
    /// <summary>The results in the order of the items. Throws what the work throws, as a plain loop would.</summary>
    public static TResult[] Map<T, TResult>(IEnumerable<T> items, Func<T, TResult> work)
    {
        T[] all = [.. items];
        var results = new TResult[all.Length];
        try
        {
            Parallel.ForEach(Partitioner.Create(Enumerable.Range(0, all.Length), EnumerablePartitionerOptions.NoBuffering),
                new ParallelOptions { MaxDegreeOfParallelism = Environment.ProcessorCount }, index => results[index] = work(all[index]));
        }
        catch (AggregateException faults)
        {
            ExceptionDispatchInfo.Throw(faults.InnerExceptions[0]);
        }
        return results;
    }
}
