using System.Runtime.CompilerServices;

namespace Tidewarden.Server;

/// <summary>The tables PuzzleRules and PuzzlePictures, which say what their numbers mean.</summary>
internal sealed class PuzzleRules : Feature
{
    public double FindPercent => Get<DayOfPlay>().FindPercent(Rule("findsADay"));
    public double FirstFindPercent => Rule() / 100.0;
    public int FirstFinds => Rule();
    public int UniversalPercent => Rule();
    public int ScarceKinds => Rule();
    public int RewardLimit => Rule();
    public int DoubledPrice => Rule();
    public int DoubledLimit => Rule();

    /// <summary>Each run has the next one.</summary>
    public PuzzlePicture PictureOf(int run)
    {
        IReadOnlyList<PuzzlePicture> pictures = Tables.Rows<PuzzlePicture>("PuzzlePictures");
        return pictures[Math.Max(0, run - 1) % pictures.Count];
    }

    private int Rule([CallerMemberName] string name = "") =>
        Tables.Rows<Row>("PuzzleRules").First(row => row.Name.Equals(name, StringComparison.OrdinalIgnoreCase)).Value;

    private sealed record Row(string Name, int Value);
}

/// <param name="Archive">Where the client finds the nine pieces.</param>
internal sealed record PuzzlePicture(string Archive, string[] Prizes, long[] Amounts);
