using pb;

namespace Tidewarden.Client;

/// <summary>The money form: a bank or an e-wallet, a name and an account, all of them made up.</summary>
[EndsWith(ActivityName.EarningOnline)]
public sealed class UIEarningOnlineWithdrawCash : UIWin<EarningOnlineApplyClientReq>
{
    private const int Bank = 0, Wallet = 1;

    [Bound] private Button _btnClose = null!, _btnConfirm = null!;
    [Bound] private TabGroup _tabGroup = null!;
    [Bound] private Node _goBankSelect = null!;
    [Bound] private Text _txtAmount = null!;

    /// <summary>The holder's name, and the account or the e-wallet's phone number.</summary>
    [Bound] private InputField _input0 = null!, _input1 = null!;

    private EarningOnlineApplyClientReq _req = null!;
    private Dropdown _dropdown = null!;
    private Text _txt1 = null!;

    protected override void OnAwake()
    {
        _dropdown = _goBankSelect.GetBelow<Dropdown>()!;
        _txt1 = _input1.Node.Parent!.Require<Text>("text");
        _btnClose.Clicked += CloseWithoutParam;
        _btnConfirm.Clicked += Submit;
        _input0.Submitted += _ => _input1.Focus();
        _input1.Submitted += _ => Submit();
        _tabGroup.onChanged = SwitchTo;
    }

    protected override void OnOpen(EarningOnlineApplyClientReq application)
    {
        _req = application;
        _txtAmount.Value = EarningOnlineMgr.Instance.FormatCurrency(_req.applyNum);
        _dropdown.Options = [.. EarningOnlineMgr.Instance.listBank.Select(static name => new DropdownOption(EarningOnlineTables.NameOf(name)))];
        _dropdown.SetSilently(0);
        _input0.Value = "";

        // A prize of the wheel has to be withdrawn before the next spin. The back key puts that off.
        _btnClose.Node.SetActive(_req.webReq.ApplyType != EarningOnlineApplyClientReq.WheelPrize);
        _tabGroup.SelectedIndex = Bank;
        SwitchTo(Bank);
    }

    private void SwitchTo(int tab)
    {
        if (tab is not (Bank or Wallet)) return;
        _goBankSelect.SetActive(tab == Bank);
        _input1.Value = "";
        _txt1.Value = Language.GetText(AccountLabel(isWallet: tab == Wallet));
    }

    internal static string AccountLabel(bool isWallet) => isWallet ? "EarningOnline.Recharge.phoneNum" : "EarningOnline.Recharge.bankAccount";

    private void Submit()
    {
        bool isWallet = _tabGroup.SelectedIndex == Wallet;
        string channel = isWallet ? EarningOnlineMgr.E_Wallet : EarningOnlineMgr.Instance.listBank.ElementAtOrDefault(_dropdown.Value) ?? "";
        if (_input0.Value == "" || _input1.Value == "" || channel == "")
        {
            TopTip.Show(Language.GetText("EarningOnline.Recharge.tip"));
            (_input0.Value == "" ? _input0 : _input1).AskAgain();
            return;
        }

        EarningOnlineApplyRpcReq request = _req.webReq;
        request.Channel = channel;
        request.Name = _input0.Value;
        request.ChannelNum = _input1.Value;
        request.ChannelType = isWallet ? EarningOnlineChannelType.Ewallet : EarningOnlineChannelType.Bank;
        UIManager.Open(WinID.UIEarningOnlineWithdrawCashConfirm, _req);
    }

    [WindowSample(WinID.UIEarningOnlineWithdrawCash)]
    private static EarningOnlineApplyClientReq Sample() => new(EarningOnlineApplyClientReq.Tier, 50, 2, 0);
}

/// <summary>The filled form once more, before it is sent.</summary>
[EndsWith(ActivityName.EarningOnline)]
public sealed class UIEarningOnlineWithdrawCashConfirm : UIWin<EarningOnlineApplyClientReq>
{
    [Bound] private Button _btnClose = null!, _btnConfirm = null!;
    [Bound] private Node _goBankLine = null!;
    [Bound] private Text _txtName = null!, _txtBank = null!, _txtAccountName = null!, _txtAccount = null!;

    private EarningOnlineApplyClientReq _req = null!;

    protected override void OnAwake()
    {
        _btnClose.Clicked += CloseWithoutParam;
        _btnConfirm.Clicked += () => EarningOnlineMgr.Instance.RequestWithdraw(_req, isAnswered =>
        {
            if (!isAnswered) return;
            UIManager.Instance.CloseWin(WinID.UIEarningOnlineWithdrawCash);
            Close();
        });
    }

    protected override void OnOpen(EarningOnlineApplyClientReq application)
    {
        _req = application;
        EarningOnlineApplyRpcReq request = _req.webReq;
        bool isWallet = request.Channel == EarningOnlineMgr.E_Wallet;
        _goBankLine.SetActive(!isWallet);
        _txtName.Value = request.Name;
        _txtBank.Value = EarningOnlineTables.NameOf(request.Channel);
        _txtAccount.Value = request.ChannelNum;
        _txtAccountName.Value = Language.GetText(UIEarningOnlineWithdrawCash.AccountLabel(isWallet));
    }

    [WindowSample(WinID.UIEarningOnlineWithdrawCashConfirm)]
    private static EarningOnlineApplyClientReq Sample() => new(EarningOnlineApplyClientReq.Tier, 50, 2, 0)
    {
        webReq = { Name = "Captain Tinfoil", Channel = "EarningOnline.bank.driftwood", ChannelNum = "SHELL-000042" },
    };
}
