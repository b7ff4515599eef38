namespace Tidewarden.Server;

/// <summary>The tables of the wish tree, which say what their numbers mean.</summary>
internal sealed class WishTables() : RuleTable("WishRules")
{
    public const int OfPlayer = 1, OfAll = 2;

    public double FindPercent => Get<DayOfPlay>().FindPercent(Rule("findsADay"));
    public int OrbsADay => Rule();
    public int LastWishes => Rule();
    public int RefreshTime => Rule();
    public int BroadcastDuration => Rule();
    public int BroadcastInterval => Rule();

    public IReadOnlyList<WishPrize> Prizes => Tables.Rows<WishPrize>("WishPrizes");
    public IReadOnlyList<WishButton> Buttons => Tables.Rows<WishButton>("WishButtons");

    /// <summary>By ascending wishes.</summary>
    public WishBox[] Boxes(int whose) => [.. Tables.Rows<WishBox>("WishBoxes").Where(box => box.Whose == whose).OrderBy(box => box.Wishes)];

    /// <summary>How many wishes all players have made by this share of a run, if nobody hurries: a box after each equal stretch of time.</summary>
    public int WishesBy(double share)
    {
        WishBox[] boxes = Boxes(OfAll);
        double stretches = Math.Clamp(share, 0, 1) * boxes.Length;
        double part = stretches % 1;
        int done = (int)stretches;
        if (done == boxes.Length) return boxes[^1].Wishes;
        int before = done == 0 ? 0 : boxes[done - 1].Wishes;
        int last = Math.Min(LastWishes, boxes[done].Wishes - before);
        int hasty = boxes[done].Wishes - before - last;
        return before + (int)(part < 0.5 ? hasty * part * 2 : hasty + last * (part * 2 - 1));
    }
}

internal sealed record WishPrize(int Id, string Prize, long Amount, int Weight);

internal sealed record WishButton(int Id, int Wishes, int Orbs);

internal sealed record WishBox(int Id, int Whose, int Wishes, string[] Goods, long[] Amounts);
