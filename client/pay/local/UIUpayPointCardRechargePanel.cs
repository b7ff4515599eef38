using System.Globalization;

namespace Tidewarden.Client;

/// <summary>Where a prepaid card is typed in.</summary>
public sealed class UIUpayPointCardRechargePanel : PointCardWindow
{
    private const int maxSize = 4;
    private const string LinkColor = "#3583cc";

    [Bound] private InputField _pinInput = null!;
    [Bound] private InputField _serriInput = null!;
    [Bound] private Text _pinPlaceholder = null!;
    [Bound] private Text _serriPlaceholder = null!;
    [Bound] private RichText _ruleText = null!;
    [Bound] private RichText _guideText = null!;
    [Bound] private Node _amountGroup = null!;
    [Bound] private Dropdown _amountDropdown = null!;

    private IReadOnlyList<string> _amounts = [];

    protected override ReportAction OpeningAction => ReportAction.FirstPopUp;

    public static IEnumerator Show(VieLocalPayParam param, Action<object?>? callback) =>
        UIManager.Instance.OpenWin(WinID.UIUpayPointCardRechargePanel, callback, param);

    protected override void OnAwake()
    {
        base.OnAwake();
        Link(_ruleText, Language.GetText("UIUpayPointCardRechargePanel.RuleBtnText"), WinID.UIUpayPurchaseNotesPanel);
        Link(_guideText, Language.GetText("UIUpayPointCardRechargePanel.GuideBtnText"), WinID.UIUpayGuidePanel);
        _pinInput.Submitted += _ => _serriInput.Focus();
        _serriInput.Submitted += _ => Confirm();
    }

    protected override void ShowCard()
    {
        PointCardConfigData? config = LocalPayManager.Instance.GetSupportAmountByChannel(ProductMgr.s_defaultChannel);
        _pinInput.Value = Card.PinNum;
        _serriInput.Value = Card.SerriNum;
        _pinPlaceholder.Value = config?.PinDefault ?? "";
        _serriPlaceholder.Value = config?.SerriDefault ?? "";
        _amountGroup.SetActive(!LocalPayManager.Instance.IsGateChannel);

        _amounts = config?.SupportAmounts ?? [];
        _amountDropdown.Options = [.. _amounts.Select((amount, index) => new DropdownOption(index == 0 ? amount : InDong(amount)))];
        _amountDropdown.Interactable = _amounts.Count > 1;
        _amountDropdown.List.Rect!.Height = _amountDropdown.Item.Rect.Height * Math.Min(_amounts.Count, maxSize + 0.5f) + 12;
        _amountDropdown.SetSilently(Math.Max(0, _amounts.ToList().LastIndexOf($"{Card.CardAmount}")));
    }

    protected override void Confirm()
    {
        bool isGate = LocalPayManager.Instance.IsGateChannel;
        string amount = isGate ? "0" : _amounts.ElementAtOrDefault(_amountDropdown.Value) ?? "";
        string? fault = _pinInput.Value == "" ? "UIUpayPointCardRechargePanel.UnCorrectPin"
            : _serriInput.Value == "" ? "UIUpayPointCardRechargePanel.UnCorrectSerri"
            : !int.TryParse(amount, CultureInfo.InvariantCulture, out int worth) ? "UIUpayPointCardRechargePanel.UnCorrectAmount"
            : !isGate && worth < Card.Price ? "UIUpayPointCardRechargePanel.AmountNotEnough"
            : null;
        if (fault is not null)
        {
            UIPayResultPanel.ShowFailure(Language.GetText(fault));
            return;
        }

        Card.SetPayDetailInfo(amount, _pinInput.Value, _serriInput.Value);
        if (isGate) Card.Callback(true);
        else CoroutineProxy.Start(UIUpayPointCardRechargeConfirmPanel.Show(Card, null));
        Close(Card);
    }

    protected override void Cancel()
    {
        Card.Callback(false);
        Close();
    }

    private static void Link(RichText text, string words, WinID window)
    {
        text.Value = Utils.AddHyperLinks("Button", words, LinkColor, LinkColor);
        text.SetListener((_, _) => UIManager.Open(window));
    }
}
