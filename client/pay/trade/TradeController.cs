namespace Tidewarden.Client;

/// <summary>Buys a product with diamonds or coins: from the press, through confirmation or a lack of diamonds, to the shown reward.</summary>
public static class TradeController
{
    /// <param name="close">Hides the caller's own pop-up, if the trade turns into a purchase of diamonds.</param>
    public static void TradeGoods(Param param, Action? close = null)
    {
        ShopListItem item = param.item;
        if (item.GetCostCurrencyType() == CostCurrencyType.Diamond && Global.userData.Diamond.Value < param.tradeTimes * item.UnitCost)
        {
            close?.Invoke();
            UIPayVerify.Show(item, param.tradeTimes, param.modules);
        }
        else if (param.modules.module1 == ReportPrimaryModuleID.pay && item.IsNeedSecondaryConfirmation)
        {
            UIManager.Open(item.GetSecondaryConfirmWin(), param, answer =>
            {
                if (answer is Param confirmed) CoroutineProxy.Start(VerifyTradeGoods(confirmed));
            });
        }
        else
        {
            CoroutineProxy.Start(VerifyTradeGoods(param));
        }
    }

    /// <summary>Only the request: its reply is for <see cref="PlayEffect"/>.</summary>
    public static HTTPOperation RequestTrade(Param param)
    {
        PayReportCache.Instance.SetOperation(param.modules);
        return HTTP.Submit(GetTradeUrl(param.item), MakeWWWForm(param));
    }

    /// <summary>A routine that takes the price and shows the goods, or says why there are none.</summary>
    public static IEnumerator PlayEffect(JsonNode? json, string pid)
    {
        int code = json.GetRequestRet();
        if (code != 0)
        {
            ErrorCodeHelper.ProcessErrorCodeGenerally(code);
            yield break;
        }

        UserData user = Global.userData;
        user.Diamond.ReadTotal(json);
        if (json.HasKey(PropertyNames.Money))
        {
            user.MoneyHaveCost += Math.Max(0, user.Money.Value - json.GetLong(PropertyNames.Money));
            user.Money.SetTotal(json.GetLong(PropertyNames.Money), json);
        }

        ShopListItem item = ProductMgr.Instance.GetItemByPid(pid);
        HidePanels();
        bool hasGainedSummon = json.GetLong(PropertyNames.Summon) > user.Summon.Value && DungeonSceneManager.Instance is not null;
        EventCenter.Invoke(EventNames.TradeSuccessBeforeShowReward, item);
        yield return RewardMgr.Instance.GetRewardDisplayInfo(json.GetJson("data")).Bought().Display().WaitForComplete();

        if (item.IsTriggerDailyLimit) ProductMgr.Instance.DeleteItem(pid);
        item.buyTimesToday = json.GetInt("buyCount", item.buyTimesToday + 1);
        EventCenter.Invoke(EventNames.TradeGoodsSucc, item);
        if (hasGainedSummon) DungeonMgr.Instance.ShowSummonUsePanel();
    }

    public static void HidePanels()
    {
        UIManager.Instance.CloseWin(WinID.UIQuickPay, true);
        QuickBuyProp.Hide();
    }

    public static string GetTradeUrl(ShopListItem item) =>
        item.GetCostCurrencyType() == CostCurrencyType.Money ? URLs.PayCenterExchangeByMoney : URLs.PayCenterExchange;

    public static Form MakeWWWForm(Param param)
    {
        bool isTencent = Global.platform == Platform.Tencent;
        var form = new Form { ["pid"] = param.item.pid, [isTencent ? "count" : "num"] = param.tradeTimes };
        if (isTencent) TencentRewardHelper.Report(ref form);
        return ReportHelper.AddReportField(param.modules, form);
    }

    /// <summary>Whether the player has so much of the item's currency. If not, they are told.</summary>
    internal static bool CheckFunds(ShopListItem item, long cost)
    {
        bool inCoins = item.GetCostCurrencyType() == CostCurrencyType.Money;
        if (!item.IsPaidInCash && (inCoins ? Global.userData.Money : Global.userData.Diamond).Value >= cost) return true;
        TopTip.Show(Language.GetText(inCoins ? "UI.shop.noMoney" : "UI.shop.noDiamond"));
        return false;
    }

    private static IEnumerator VerifyTradeGoods(Param param)
    {
        HTTPOperation request = RequestTrade(param);
        yield return GameStateUtils.ActiveLoadingUntil(request);
        CoroutineProxy.Start(PlayEffect(request.GetJsonData(), param.item.pid));
        if (request.GetJsonData().GetRequestRet() == 0) param.OnTradeSuccess?.Invoke();
    }

    /// <summary>One trade. The callback comes when the server has accepted it, before its goods are shown.</summary>
    public sealed class Param(ShopListItem item, ReportModules modules, Action? onTradeSuccess = null)
    {
        public readonly ShopListItem item = item;
        public readonly ReportModules modules = modules;
        public readonly Action? OnTradeSuccess = onTradeSuccess;
        public int tradeTimes = 1;
    }
}
