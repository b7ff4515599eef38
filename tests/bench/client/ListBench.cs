using System.Diagnostics;
using Tidewarden.Client;

namespace Tidewarden.Bench;

/// <summary>A list of 10,000 rows of two kinds and many heights, scrolled to its end and back: whole frames, without drawing.</summary>
internal static class ListBench
{
    private const int Rows = 10_000;
    private const float PointsPerFrame = 60;

    private const string Window = """
        <template kit="list/virtual" rows="Content/Player, Content/Heading" size="544 680">
          <use kit="row/player" name="Player"/>
          <use kit="label" name="Heading" style="heading" size="544 48"/>
        </template>
        """;

    public static void Run()
    {
        World.Reset(new SteppedClock(), seed: 7);
        Archives.OpenPacked("assets/common");
        var list = Template.Parse("Bench", Window, Archives.Source).Instantiate(new Node("Canvas").Add<Canvas>().Node).Require<VirtualList>();
        list.GetItemPrefabIndex = index => index % 11 == 0 ? 1 : 0;
        list.OnRequestItem = Fill;
        list.Rebuild(Rows);
        for (int frame = 0; frame < 45; frame++) World.Step();

        // The first way down also makes the rows themselves, and draws each digit into the atlas.
        Console.WriteLine($"first way down: {Scroll(list, 1, () => list.scrollRect.VerticalPosition <= 0)}");
        Console.WriteLine($"up: {Scroll(list, -1, () => list.scrollRect.VerticalPosition >= 1)}");
        Console.WriteLine($"down: {Scroll(list, 1, () => list.scrollRect.VerticalPosition <= 0)}");
    }

    private static void Fill(VirtualListItem item)
    {
        Span<char> digits = stackalloc char[8];
        item.Index.TryFormat(digits, out int length);
        Text text = item.Node.GetBelow<Text>()!;
        text.SetValue(digits[..length]);
        _ = text.Mesh;
        if (item.PrefabIndex == 0) item.Rect.Height = 82 + item.Index % 5 * 12;
    }

    private static string Scroll(VirtualList list, int direction, Func<bool> arrived)
    {
        int frames = 0;
        int mostLive = 0;
        long allocated = GC.GetAllocatedBytesForCurrentThread();
        long start = Stopwatch.GetTimestamp();
        for (; !arrived(); frames++)
        {
            list.scrollRect.Nudge(new Vector2(0, direction * PointsPerFrame));
            World.Step();
            mostLive = Math.Max(mostLive, list.Items.Count);
        }
        TimeSpan took = Stopwatch.GetElapsedTime(start);
        long bytes = GC.GetAllocatedBytesForCurrentThread() - allocated;
        return $"{frames} frames of {took.TotalMicroseconds / frames:F0} µs, at most {mostLive} live rows " +
            $"of {list.Items[0].Node.Parent!.Children.Count} made, {bytes} bytes";
    }
}
