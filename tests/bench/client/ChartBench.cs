using Tidewarden.Play;

namespace Tidewarden.Bench;

/// <summary>The sea chart while it is dragged up and down over three pages, with friends on it.</summary>
public static class ChartBench
{
    public static void Run()
    {
        if (!FrameBench.OpenWindow()) return;
        using var play = new PlaySession();
        foreach (string command in (string[])["island 13", "friends-on 11 3", "friends-on 12 2"])
            play.Server.Control.Run(command);
        play.SignIn().OpenChart().Seconds(5);

        int frame = 0;
        FrameBench.Cost cost = FrameBench.DrawFrames(() =>
        {
            Input.FeedPointer(new Vector2(320, 569 + 500 * MathF.Sin(frame++ / 20f)), held: true);
            GameWindow.Frame(1f / Time.FrameRate);
        });
        Console.WriteLine($"dragging the chart: {cost.Median:0.0} ms a frame, 99 of 100 within {cost.P99:0.0} ms");
    }
}
