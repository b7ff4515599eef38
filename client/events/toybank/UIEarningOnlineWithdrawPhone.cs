using pb;

namespace Tidewarden.Client;

/// <summary>The form for a toy top-up card: an operator, and off it goes.</summary>
[EndsWith(ActivityName.EarningOnline)]
public sealed class UIEarningOnlineWithdrawPhone : UIWin<EarningOnlineApplyClientReq>
{
    [Bound] private Button _btnClose = null!, _btnConfirm = null!;
    [Bound] private Text _txtDenomination = null!;
    [Bound] private Dropdown _dropdown = null!;

    private EarningOnlineApplyClientReq _req = null!;

    protected override void OnAwake()
    {
        _btnClose.Clicked += CloseWithoutParam;
        _btnConfirm.Clicked += Send;
    }

    protected override void OnOpen(EarningOnlineApplyClientReq application)
    {
        _req = application;
        EarningOnlineMgr manager = EarningOnlineMgr.Instance;
        _dropdown.Options = [.. manager.listOperator.Select(static name => new DropdownOption(EarningOnlineTables.NameOf(name)))];
        _dropdown.SetSilently(0);
        bool isWheelPrize = _req.webReq.ApplyType == EarningOnlineApplyClientReq.WheelPrize;
        _btnClose.Node.SetActive(!isWheelPrize);
        _txtDenomination.Value = manager.FormatCurrency(isWheelPrize ? _req.applyNum : manager.GetQuotaDataByStage(_req.webReq.Stage).Reward.Num);
    }

    private void Send()
    {
        _req.webReq.Channel = EarningOnlineMgr.Instance.listOperator.ElementAtOrDefault(_dropdown.Value) ?? "";
        _req.webReq.ChannelType = EarningOnlineChannelType.Phone;
        EarningOnlineMgr.Instance.RequestWithdraw(_req, isAnswered =>
        {
            if (isAnswered) Close();
        });
    }

    [WindowSample(WinID.UIEarningOnlineWithdrawPhone)]
    private static EarningOnlineApplyClientReq Sample() => new(EarningOnlineApplyClientReq.WheelPrize, 10, 0, 0);
}

/// <summary>The card that was issued. Its number and PIN say that it is a toy.</summary>
[EndsWith(ActivityName.EarningOnline)]
public sealed class UIEarningOnlineWithdrawPhoneConfirm : UIWin
{
    [Bound] private Button _btnClose = null!, _btnConfirm = null!, _btnCopySerial = null!, _btnCopyPin = null!;
    [Bound] private Text _txtDenomination = null!, _txtExp = null!, _txtPin = null!, _txtProduct = null!, _txtSerial = null!;

    protected override void OnAwake()
    {
        _btnClose.Clicked += CloseWithoutParam;
        _btnConfirm.Clicked += CloseWithoutParam;
        _btnCopySerial.Clicked += () => Utils.CopyStrToClipboard(_txtSerial.Value);
        _btnCopyPin.Clicked += () => Utils.CopyStrToClipboard(_txtPin.Value);
    }

    protected override void OnOpen(object? openParams)
    {
        var card = openParams as EarningOnlineApplyPhoneInfo ?? new EarningOnlineApplyPhoneInfo();
        _txtDenomination.Value = EarningOnlineMgr.Instance.FormatCurrency(card.Denomination);
        _txtExp.Value = EarningOnlineTables.NameOf(card.Exp);
        _txtProduct.Value = EarningOnlineTables.NameOf(card.Product);
        _txtPin.Value = card.Pin;
        _txtSerial.Value = card.Serial;
    }

    [WindowSample(WinID.UIEarningOnlineWithdrawPhoneConfirm)]
    private static EarningOnlineApplyPhoneInfo Sample() =>
        new()
        {
            Serial = "DEMO-0042", Pin = "NOT-REAL-0042", Exp = "EarningOnline.Phone.never", Product = "EarningOnline.operator.conch",
            Denomination = 10,
        };
}
