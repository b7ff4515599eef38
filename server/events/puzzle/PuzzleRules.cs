namespace Tidewarden.Server;

/// <summary>The tables PuzzleRules and PuzzlePictures, which say what their numbers mean.</summary>
internal sealed class PuzzleRules() : RuleTable("PuzzleRules")
{
    public double FindPercent => Get<DayOfPlay>().FindPercent(Rule("findsADay"));
    public double FirstFindPercent => Rule() / 100.0;
    public int FirstFinds => Rule();
    public int UniversalPercent => Rule();
    public int ScarceKinds => Rule();
    public int RewardLimit => Rule();
    public int DoubledPrice => Rule();
    public int DoubledLimit => Rule();

    /// <summary>Each run begins one picture further on in the table, and each picture that has been paid is followed by the next.</summary>
    public PuzzlePicture PictureOf(int run, int paid)
    {
        IReadOnlyList<PuzzlePicture> pictures = Tables.Rows<PuzzlePicture>("PuzzlePictures");
        return pictures[(Math.Max(0, run - 1) + paid) % pictures.Count];
    }
}

/// <param name="Archive">Where the client finds the nine pieces.</param>
internal sealed record PuzzlePicture(string Archive, string[] Prizes, long[] Amounts);
