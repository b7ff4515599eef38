namespace Tidewarden.Server;

/// <summary>The rules of the cash-out event for the players of one country, from the tables that the client reads too.</summary>
internal sealed class CashOutTables(Tables tables, string country)
{
    /// <summary>What the client calls an e-wallet; it belongs to no bank.</summary>
    private const string Wallet = "E-Wallet";

    public EarningOnlineBaseConfig Base => tables.Get<EarningOnlineBaseConfigAry>(ConfigKeys.EarningOnlineBase).Ary[0];

    public IEnumerable<EarningOnlineWithdrawNewConfig> Tiers =>
        tables.Get<EarningOnlineWithdrawNewConfigAry>(ConfigKeys.EarningOnlineWithdrawStage).Ary.Where(row => IsOurs(row.Country));

    public EarningOnlineLotteryConfig[] Sectors =>
        [.. tables.Get<EarningOnlineLotteryConfigAry>(ConfigKeys.EarningOnlineLotteryItem).Ary.Where(row => IsOurs(row.Country))
            .OrderBy(row => row.Case)];

    public int StageCount => tables.Get<EarningOnlineStageRewardConfigAry>(ConfigKeys.EarningOnlineInviteSuccReward).Ary.Count;

    public EarningOnlineWithdrawNewConfig? Tier(int number) => Tiers.FirstOrDefault(row => row.Sort == number);

    public long StageReward(int stage) =>
        tables.Get<EarningOnlineStageRewardConfigAry>(ConfigKeys.EarningOnlineInviteSuccReward).Ary[stage - 1].InviteSuccess;

    /// <summary>What a tier costs, in tokens.</summary>
    public long PriceOf(EarningOnlineWithdrawNewConfig tier)
    {
        EarningOnlineExchangeRateConfig? rate =
            tables.Get<EarningOnlineExchangeRateConfigAry>(ConfigKeys.EarningOnlineExchangeRate).Ary.LastOrDefault(row => IsOurs(row.Country));
        return rate is null or { Currency: 0 } ? tier.Reward.Num : tier.Reward.Num * rate.RedCoin / rate.Currency;
    }

    /// <summary>Whether the prize may be paid in this way.</summary>
    public bool Offers(string prizeKey, EarningOnlineChannelType way, string channel) => way switch
    {
        EarningOnlineChannelType.Phone => prizeKey == CashOuts.PhoneCard
            && tables.Get<EarningOnlinePhoneProductConfigAry>(ConfigKeys.EarningOnlineWithdrawPhone).Ary
                .Any(row => IsOurs(row.Country) && row.Product == channel),
        EarningOnlineChannelType.Ewallet => prizeKey != CashOuts.PhoneCard && channel == Wallet,
        EarningOnlineChannelType.Bank => prizeKey != CashOuts.PhoneCard
            && tables.Get<EarningOnlineCardConfigAry>(ConfigKeys.EarningOnlineWithdrawBank).Ary
                .Any(row => IsOurs(row.Country) && row.Name == channel),
        _ => false,
    };

    private bool IsOurs(CountryTypeEnum of) => of == CountryTypeEnum.All || Messages.NameOf(of) == "CountryTypeEnum" + country.ToUpperInvariant();
}
