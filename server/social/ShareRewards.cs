namespace Tidewarden.Server;

/// <summary>What a share brings, so many times a day for each type and channel. Each that the platform has seen pays once.</summary>
internal sealed class ShareRewards : Feature
{
    private IReadOnlyList<Row> Rows => Tables.Rows<Row>("ShareRewards");

    [Path("share/check")]
    public Reply Check(Player player, Form form) => Ok(Rows.Where(row => row.Type == form.Text("type")).Select(row => new
    {
        rewardCount = player.Claims.CountToday(row.Claim, Clock),
        cfg = new { name = row.Type, channel = row.Channel, rewardLimit = row.TimesADay, rewardList = Prize.ToJson([PrizeOf(player, row)]) },
    }).ToArray());

    [Path("share/reward")]
    public Reply Claim(Player player, Form form)
    {
        if (Rows.FirstOrDefault(row => row.Type == form.Text("type") && row.Channel == form.Text("channel")) is not { } share)
            return Refuse(ZALT_ERR.EParamVerify);
        if (!player.Claims.TryToday(share.Claim, Clock, share.TimesADay)) return Refuse(ZALT_ERR.EShareActionTimeMax);
        return Get<SocialCircles>().TryRedeemShare(player, share.Shared)
            ? Ok(Rewards.Grant(player, PrizeOf(player, share)).ToJson())
            : Refuse(ZALT_ERR.ERewardHasBeen);
    }

    private Prize PrizeOf(Player player, Row row) => Rewards.Sized(player, row.Key, row.Amount);

    private sealed record Row(string Type, string Channel, string Shared, int TimesADay, string Key, long Amount)
    {
        public string Claim => $"share:{Type}:{Channel}";
    }
}
