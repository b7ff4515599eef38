namespace Quorvel;

/// <summary>Where a program hands itself to the library.</summary>
public static class QuorvelRuntime
{
    private static IQuorvelHost? _host;

    /// <summary>Whoever keeps static state subscribes in a static constructor and clears it here.</summary>
    internal static event Action? Resetting;

    internal static IQuorvelHost Host => _host ?? throw new InvalidOperationException("QuorvelRuntime.Install has not been called.");

    /// <summary>On the main thread, before any other use. The library then knows nothing of an earlier host, as in a new process.</summary>
    public static void Install(IQuorvelHost host)
    {
        if (QuorvelContext.IsAlive)
            throw new InvalidOperationException("The context of the last host is still alive.");
        _host = host;
        AsyncUtils.Install();
        Resetting?.Invoke();
    }
}
