using static Tidewarden.Client.PayController;

namespace Tidewarden.Client;

/// <summary>How the end of a payment is told: by a tip for the store, in the result window for a local channel.</summary>
internal static class PayMessages
{
    /// <summary>The "payStatus" of a card that was worth less or more than the price.</summary>
    public const int PaidLess = 1, PaidMore = 2;

    public static string WithCode(string key, string code) => $"{Language.GetText(key)}(errorCode = {Text.Literal(code)})";

    /// <summary>Names those of the goods that do not fit beside what the player has.</summary>
    public static string NoRoomFor(ShopListItem item)
    {
        JsonNode? limits = LoginMgr.Instance.LoginJson.GetJson("systemLimit").GetJson("prop").GetJson("limit");
        bool Fits(RewardDetailData goods) =>
            !limits.HasKey(goods.PropertyKey)
            || Global.userData.GetUserPropertyData(goods.PropertyKey).Value + goods.Num <= limits.GetLong(goods.PropertyKey);
        IEnumerable<PropertyItem> tooMuch = item.reward.RewardList.Where(goods => !Fits(goods)).Select(goods => goods.propertyItem);
        return Language.GetText("GameLimit.Tips.OverflowAtReward", PropertyUtils.GetNameText(tooMuch));
    }

    public static void Tell(ResultType type, string text, bool isLocal)
    {
        void Say(string key)
        {
            if (isLocal) UIPayResultPanel.ShowFailure(Language.GetText(key));
            else TopTip.Show(Language.GetText(key));
        }

        switch (type)
        {
            case ResultType.Succ:
                UIManager.Instance.CloseWin(WinID.UIPayVerify);
                UIManager.Instance.CloseWin(WinID.UIQuickPay);
                ActivityCenterMgr.Instance.SetActivityDoneStatus(ActivityName.StarUp, isDone: true);
                Global.userData.payer = true;
                break;
            case ResultType.Fail or ResultType.Cancel:
                if (type == ResultType.Fail) Debug.LogError("[pay] failed: ", text);

                // A delivery comes after the store has taken the money. What is not delivered is offered again after the next login.
                if (!isLocal) TopTip.Show(WithCode(text == nameof(PayFailType.DeliveryFailed) ? "UI.shop.paySuccNoBack" : "UI.shop.payFail", text));
                else if (type == ResultType.Fail)
                    UIPayResultPanel.ShowFailure(Enum.GetNames<PayFailType>().Contains(text) ? WithCode("UI.shop.payFail", text)
                        : text != "" ? text
                        : Language.GetText("UI.shop.payFail"));
                break;
            case ResultType.TimeOut:
                if (!isLocal) Debug.LogError("SDK_PAY_TIMER: timeout, duration=", text);
                Say("UI.shop.payTimeOut");
                break;
            case ResultType.SuccNotBack:
                Say("UI.shop.paySuccNoBack");
                break;
            case ResultType.NotSufficient:
                Say("UI.shop.payFailNotSufficient");
                break;
            case ResultType.Limited:
                break;
        }
    }

    /// <summary>A routine that ends when the player has closed the window.</summary>
    public static IEnumerator ShowLocalSuccess(int payStatus)
    {
        string key = payStatus switch
        {
            PaidLess => "LocalPay.PayFail.Less",
            PaidMore => "LocalPay.PaySuccess.More",
            _ => "UIPay.PaySuccessDesc",
        };
        yield return UIPayResultPanel.Show(new UPayResultData(payStatus != PaidLess, Language.GetText(key)), null);
        while (UIManager.Instance.IsWinOpened(WinID.UIPayResultPanel)) yield return null;
    }
}
