using pb;

namespace Tidewarden.Client;

/// <summary>The event's rules, from seven tables. Loading them again replaces what they say and keeps the tiers' counts.</summary>
internal sealed class EarningOnlineTables(EarningOnlineInvite invite, EarningOnlineLottery lottery)
{
    private const int TableCount = 7;

    private readonly HashSet<string> _arrived = [];
    private readonly Dictionary<string, string> _dictCurrencySymbol = [];
    private int _coinNum, _currencyNum;

    /// <summary>In the order of the table.</summary>
    public List<EarningOnlineQuota> ListQuota { get; } = [];

    public List<string> ListBank { get; } = [];

    public List<string> ListOperator { get; } = [];

    /// <summary>What sharing an application pays, by its state.</summary>
    public Dictionary<EarningOnlineAuditStatus, RewardDetailData> DictShareReward { get; } = [];

    public string RuleRefreshTime { get; private set; } = "";

    public bool InviteBaseCfgBack { get; private set; }

    public bool StageRewardCfgBack { get; private set; }

    /// <summary>All seven have come.</summary>
    public bool AreBack => _arrived.Count == TableCount;

    /// <summary>A routine: one table after the other, a frame apart.</summary>
    public IEnumerator InitConfig()
    {
        yield return Load<EarningOnlineBaseConfigAry>(ConfigKeys.EarningOnlineBase, ParseBaseCfg);
        yield return Load<EarningOnlineExchangeRateConfigAry>(ConfigKeys.EarningOnlineExchangeRate, ParseCountryCfg);
        yield return Load<EarningOnlineStageRewardConfigAry>(ConfigKeys.EarningOnlineInviteSuccReward, ParseInviteRewardCfg);
        yield return Load<EarningOnlineCardConfigAry>(ConfigKeys.EarningOnlineWithdrawBank, ParseWithdrawBankCfg);
        yield return Load<EarningOnlinePhoneProductConfigAry>(ConfigKeys.EarningOnlineWithdrawPhone, ParseWithdrawPhoneCfg);
        yield return Load<EarningOnlineWithdrawNewConfigAry>(ConfigKeys.EarningOnlineWithdrawStage, ParseWithdrawStage);
        yield return Load<EarningOnlineLotteryConfigAry>(ConfigKeys.EarningOnlineLotteryItem, ParseEarningOnlineLotteryRewardCfg);
    }

    /// <summary>Cut towards zero. Without a rate, the number itself.</summary>
    public int Coin2Currency(int coin) => Convert(coin, _currencyNum, _coinNum);

    /// <inheritdoc cref="Coin2Currency"/>
    public int Currency2Coin(int currency) => Convert(currency, _coinNum, _currencyNum);

    /// <summary>In the currency of that country or, if the tables have none for it, in the player's own.</summary>
    public string FormatCurrency(long num, string? country)
    {
        string amount = Utils.ShortenMoney(num);
        bool isKnown = _dictCurrencySymbol.TryGetValue(country ?? "", out string? format)
            || _dictCurrencySymbol.TryGetValue(Global.userData.Country, out format);
        return isKnown ? StringUtils.Format(NameOf(format), amount) : "$ " + amount;
    }

    /// <summary>The tables name banks, operators and the currency by the keys of their texts.</summary>
    public static string NameOf(string? key) => key is not null && Language.ContainsKey(key) ? Language.GetText(key) : key ?? "";

    internal void ParseBaseCfg(EarningOnlineBaseConfigAry table)
    {
        if (table.Ary is not [var row, ..]) return;
        invite.SetBaseCfgs(row);
        DictShareReward[EarningOnlineAuditStatus.Init] = new RewardDetailData(row.Withdraw ?? new CommonRewardItem());
        DictShareReward[EarningOnlineAuditStatus.Success] = new RewardDetailData(row.WithdrawSuccess ?? new CommonRewardItem());
        lottery.SetCostCfg(row.LotteryCost);
        InviteBaseCfgBack = true;
    }

    internal void ParseCountryCfg(EarningOnlineExchangeRateConfigAry table)
    {
        foreach (EarningOnlineExchangeRateConfig row in table.Ary)
        {
            if (CountryNames.IsOwn(row.Country))
            {
                _coinNum = row.RedCoin;
                _currencyNum = row.Currency;
                RuleRefreshTime = row.FreshTime;
            }

            if (CountryNames.GetCountryName(row.Country) is { } code) _dictCurrencySymbol[code] = row.CurrencySymbol;
        }
    }

    internal void ParseInviteRewardCfg(EarningOnlineStageRewardConfigAry table)
    {
        if (table.Ary.Count != EarningOnlineInvite.StageCount) return;
        invite.SetStageCfg(table);
        StageRewardCfgBack = true;
    }

    internal void ParseWithdrawBankCfg(EarningOnlineCardConfigAry table)
    {
        ListBank.Clear();
        ListBank.AddRange(table.Ary.Where(row => CountryNames.IsOwn(row.Country)).OrderBy(row => row.Sort).Select(row => row.Name));
    }

    internal void ParseWithdrawPhoneCfg(EarningOnlinePhoneProductConfigAry table)
    {
        ListOperator.Clear();
        ListOperator.AddRange(table.Ary.Where(row => CountryNames.IsOwn(row.Country)).Select(row => row.Product));
    }

    internal void ParseWithdrawStage(EarningOnlineWithdrawNewConfigAry table)
    {
        EarningOnlineQuota[] before = [.. ListQuota];
        ListQuota.Clear();
        foreach (EarningOnlineQuota tier in table.Ary.Where(row => CountryNames.IsOwn(row.Country)).Select(row => new EarningOnlineQuota(row)))
        {
            if (Array.Find(before, old => old.Stage == tier.Stage) is { } known) tier.KeepCounts(known);
            ListQuota.Add(tier);
        }
    }

    internal void ParseEarningOnlineLotteryRewardCfg(EarningOnlineLotteryConfigAry table)
    {
        if (table.Ary.Count == 0) return;
        lottery.SetRewardCfg(table.Ary.Where(row => CountryNames.IsOwn(row.Country)).Order(EarningOnlineLotteryItemComparer.Instance));
    }

    private static int Convert(int amount, int times, int by) => by == 0 ? amount : unchecked((int)((long)amount * times / by));

    private IEnumerator Load<T>(string key, Action<T> parse) where T : class
    {
        yield return ConfigCenterMgr.Instance.RequestConfig<T>(key, table =>
        {
            parse(table);
            _arrived.Add(key);
        });
        yield return null;
    }
}
