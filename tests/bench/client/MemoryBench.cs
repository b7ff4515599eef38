using Tidewarden.Play;

namespace Tidewarden.Bench;

/// <summary>The memory of the process on the main screen, server included. Run it alone: other benches leave their own memory behind.</summary>
public static class MemoryBench
{
    public static void Run()
    {
        if (!FrameBench.OpenWindow()) return;
        Draw(frames: 5);
        long bare = Environment.WorkingSet;
        using var play = new PlaySession();
        play.SignIn();
        Draw(frames: 2000); // by then nearly all has come that is fetched ahead
        Console.WriteLine($"main screen: {Environment.WorkingSet >> 20} MB (wanted 500), {GC.GetTotalMemory(false) >> 20} MB of it collected heap; "
            + $"an empty window: {bare >> 20} MB");
        Figures.Row("memory on the main screen", $"{Environment.WorkingSet >> 20} MB", "500 MB");
    }

    private static void Draw(int frames)
    {
        for (int i = 0; i < frames; i++)
        {
            GameWindow.Frame(1f / Time.FrameRate);
            Memory.Tidy();
        }
    }
}
