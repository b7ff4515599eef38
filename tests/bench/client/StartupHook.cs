/// <summary>The runtime calls this in the program that <see cref="Tidewarden.Bench.LoginBench"/> starts. It must have no namespace.</summary>
internal static class StartupHook
{
    public static void Initialize() => Tidewarden.Bench.LoginBench.Watch();
}
