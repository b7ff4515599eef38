namespace Tidewarden.Client;

/// <summary>Paying on the bank's page.</summary>
public sealed class PayUpayEBanks : PayThirdPartyBase
{
    protected override IEnumerator PayHandle(ShopListItem product)
    {
        var form = new Form
        {
            ["appKey"] = Account.AppKey, ["goodsKey"] = Account.BankGoodsKey, ["cpOrderId"] = OrderId, ["userName"] = Uid,
            ["issuerID"] = product.PropName, ["type_id"] = 11, ["txnAmount"] = PriceDigits, ["extra"] = ExtraField,
        };
        var request = new HTTPExternalOperation(BankHost + GatewayPaths.Bank, form, 6 * Config.DefaultTimeout);
        yield return request;

        JsonObject? reply = request.GetJsonData();
        bool isAccepted = reply.GetString("responsecode") == "00";
        string text = TextOf(reply.GetString("descriptionvn"), isAccepted);
        Report(isAccepted, text);
        if (!isAccepted) Refused(text, null, request.IsTimeout);
        else
        {
            Accepted(reply);
            Utils.OpenURL(reply.GetString("url"));
        }
    }
}

/// <summary>Paying with a prepaid card, which the player types in before anything is ordered.</summary>
public sealed class PayUpayPointCard : PayThirdPartyBase
{
    private const int Success = 200;

    private static readonly WinID[] CardWindows =
        [WinID.UIUpayPointCardRechargePanel, WinID.UIUpayPointCardRechargeConfirmPanel, WinID.UIUpayPointCardThirdConfirmPanel];

    private VieLocalPayParam? _payParam;
    private bool _verifyDone;

    public override IEnumerator OrderExtraHandle(PayController.Param param)
    {
        _verifyDone = false;
        SetReady(false);
        var card = new VieLocalPayParam(
            ProductMgr.Instance.GetLocalPayPrice(param.item!, removeUnit: true), param.modules, CallBackHandle, PanelCloseHandle);
        yield return UIUpayPointCardRechargePanel.Show(card, PanelCloseHandle);

        // Each of the windows opens the next before it closes. If none is left and there is no answer, it was not the player who closed them.
        while (!_verifyDone && Array.Exists(CardWindows, UIManager.Instance.IsWinOpened)) yield return null;
        CallBackHandle(false);
    }

    protected override IEnumerator PayHandle(ShopListItem product)
    {
        var form = new Form
        {
            ["cardNum"] = _payParam?.PinNum ?? "", ["cardId"] = _payParam?.SerriNum ?? "", ["appKey"] = Account.AppKey, ["uid"] = Uid,
            ["cpOrderId"] = OrderId, ["chKey"] = "", ["vendor"] = GatewayAccount.VendorOf(ProductMgr.s_defaultChannel), ["equipmentType"] = "2",
            ["goodsKey"] = Account.PointCardGoodsKey, ["extra"] = ExtraField, ["cardPrintAmount"] = _payParam?.CardAmount ?? 0,
        };
        _payParam = null;
        var request = new HTTPExternalOperation(BankHost + GatewayPaths.PointCard, form, 6 * Config.DefaultTimeout);
        yield return request;

        JsonObject? reply = request.GetJsonData();
        long result = reply.GetLong("result");
        string text = TextOf(reply.GetString("errorDescr"), result == Success);
        Report(result == Success, text);
        if (result == Success) Accepted(reply);
        else Refused(text, $"{result}", isTimeout: reply is null); // the card may have been taken, and only the answer lost
    }

    private void SetReady(bool isReady)
    {
        IsReadyToOrder = isReady;
        LocalPayManager.Instance.SetOrderReadyStatus(isReady);
    }

    private void CallBackHandle(bool confirm)
    {
        if (_verifyDone) return;
        _verifyDone = true;
        SetReady(confirm);
        if (!confirm) PayController.StopPay(PayController.ResultType.Cancel, null);
    }

    private void PanelCloseHandle(object? obj) => _payParam = obj as VieLocalPayParam;
}

/// <summary>The card that the three card windows hand from one to the next.</summary>
/// <param name="callback">Hears whether the player has confirmed the card or given up.</param>
public sealed class VieLocalPayParam(string price, ReportModules modules, Action<bool> callback, Action<object?>? panelCloseCallback)
{
    public int Price { get; } = StringUtils.NumberOrZero(price);
    public ReportModules Modules => modules;

    /// <summary>What the card says it is worth; 0 for a card that says nothing.</summary>
    public int CardAmount { get; private set; }

    public string PinNum { get; private set; } = "";
    public string SerriNum { get; private set; } = "";
    public Action<bool> Callback => callback;
    public Action<object?>? PanelCloseCallback => panelCloseCallback;

    public void SetPayDetailInfo(string amount, string pinNum, string serriNum)
    {
        CardAmount = StringUtils.NumberOrZero(amount);
        PinNum = pinNum;
        SerriNum = serriNum;
    }
}
