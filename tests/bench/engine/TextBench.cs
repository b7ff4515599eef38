using System.Diagnostics;

namespace Tidewarden.Bench;

/// <summary>What a new value costs a text: shaping, breaking into lines, placing, and the quads of glyphs already in the atlas.</summary>
internal static class TextBench
{
    private const int Rounds = 200, Changes = 200;

    public static void Run()
    {
        World.Reset();
        Archives.OpenPacked("assets/common");
        Measure("number", "number", "12,480,500");
        Measure("Latin", "paragraph", "Your wheel needs energy to spin, sailor.");
        Measure("Thai", "paragraph", "วงล้อของคุณ\u200Bต้องใช้\u200Bพลังงาน\u200Bในการหมุนนะครับ");
        Measure("Chinese", "paragraph", "你的转盘需要能量才能转动。每十五分钟恢复五点能量，快来玩吧！");
    }

    private static void Measure(string name, string style, string value)
    {
        Text text = new Node(name).Add<Text>(added => added.Style = style);
        text.Rect.Width = 300;
        TimeSpan best = TimeSpan.MaxValue;
        long bytes = 0;
        for (int round = 0; round < Rounds; round++)
        {
            long allocated = GC.GetAllocatedBytesForCurrentThread();
            long start = Stopwatch.GetTimestamp();
            for (int i = 0; i < Changes; i++)
            {
                text.SetValue(value.AsSpan(i % 2));
                _ = text.Mesh;
            }
            TimeSpan took = Stopwatch.GetElapsedTime(start);
            best = took < best ? took : best;
            bytes = GC.GetAllocatedBytesForCurrentThread() - allocated;
        }
        Console.WriteLine($"{name}, {value.Length} characters: {best.TotalMicroseconds / Changes:F1} µs and {bytes / Changes} bytes a change");
    }
}
