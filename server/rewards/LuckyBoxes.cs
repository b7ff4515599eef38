namespace Tidewarden.Server;

/// <summary>Lucky boxes are opened as they are given: the player receives only what was inside.</summary>
internal sealed class LuckyBoxes : Feature, IPrizeKind
{
    public string PrizeKey => "chestBox";

    public Prize Give(Player player, Prize prize)
    {
        BoxRow box = Box(prize.SubKey) ?? throw new ArgumentException($"There is no lucky box {prize.SubKey}.");
        List<Prize> found = [];
        for (long i = 0; i < prize.Amount; i++) found.AddRange(Open(player, box));
        return prize with { Inner = Prize.Merge(found) };
    }

    [Rpc(CMD.ChestRewardInfoReq)]
    public Reply Describe(Player player, ChestBoxInfoReq request)
    {
        if (Box(request.ChestID) is not { } box) return Refuse(ZALT_ERR.EChestRewardIdNotExist);
        var reply = new ChestBoxInfoRsp { ResourceName = box.Archive ?? "" };
        foreach (ContentRow row in ContentsOf(box))
        {
            CommonRewardItem item = Rewards.Sized(player, row.Prize, row.Least).ToMessage();
            if (row.Chance < 100) item.Num = 0;
            item.MaxNum = Rewards.Sized(player, row.Prize, row.Most).Amount;
            reply.Reward.Add(item);
        }

        if (box.SpecialStock > 0)
        {
            reply.SpecialReward = new()
            {
                Reward = SpecialOf(player, box).ToMessage(),
                Num = box.SpecialStock,
                WinNum = SpecialsWon(box).Count,
            };
        }

        return Ok(reply);
    }

    private BoxRow? Box(int id) => Tables.Rows<BoxRow>("LuckyBoxes").FirstOrDefault(row => row.Id == id);

    private IEnumerable<ContentRow> ContentsOf(BoxRow box) => Tables.Rows<ContentRow>("LuckyBoxContents").Where(row => row.Box == box.Id);

    private IEnumerable<Prize> Open(Player player, BoxRow box)
    {
        foreach (ContentRow row in ContentsOf(box))
        {
            if (!Dice.Percent(row.Chance)) continue;
            int steps = Dice.Between(0, (row.Most - row.Least) / row.Step);
            yield return Rewards.Sized(player, row.Prize, row.Least + row.Step * steps);
        }

        if (box.SpecialStock <= 0 || SpecialsWon(box).Count >= box.SpecialStock || !Dice.Percent(box.SpecialChance)) yield break;
        SpecialsWon(box).Count++;
        yield return SpecialOf(player, box);
    }

    private Prize SpecialOf(Player player, BoxRow box) => Rewards.Sized(player, box.Special!, box.SpecialAmount);

    private Winners SpecialsWon(BoxRow box) => Shared.Get<Winners>($"{box.Id}");

    private sealed record BoxRow(int Id, string? Archive, string? Special, long SpecialAmount, double SpecialChance, int SpecialStock);

    private sealed record ContentRow(int Box, string Prize, double Chance, int Least, int Most, int Step);

    [Saved("luckyBoxWinners")]
    private sealed class Winners
    {
        public int Count { get; set; }
    }
}
