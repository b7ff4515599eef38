namespace Tidewarden.Client;

/// <summary>For a player who is out of energy or coins. It sells nothing yet: it says how more comes, and leads to what can be done now.</summary>
public sealed class UIQuickPay : UIWin
{
    [Bound] private UISmallWin _smallWin = null!;
    [Bound] private Node _energy = null!;
    [Bound] private Node _money = null!;
    [Bound] private Text _amountText = null!;
    [Bound] private Text _countDownText = null!;
    [Bound] private Text _missingText = null!;
    [Bound] private Text _adviceText = null!;

    private NavigationPageIndex _destination;

    protected override void OnAwake() => _smallWin.largeBtn.Clicked += () =>
    {
        Close();
        if (_destination != NavigationPageIndex.None) NavigationMgr.Instance.JumpToAssignedPage(_destination);
    };

    protected override void OnOpen(object? openParams)
    {
        bool energy = openParams is not ShopType.Money;
        _energy.SetActive(energy);
        _money.SetActive(!energy);
        if (energy) ShowEnergy();
        else ShowMoney();
    }

    protected override void Update()
    {
        if (_energy.Active)
            _countDownText.SetValue(RemainTime.Format(Math.Max(1, Global.wheelData.nextEnergyTime), stackalloc char[RemainTime.MaxLength]));
    }

    private void ShowEnergy()
    {
        BuildMgr.Instance.CalculateBuildNum();
        _amountText.Value = Language.GetText("QuickPay.energy.next", Global.wheelData.Recover);
        if (BuildMgr.Instance.CanBuildNum > 0)
            Advise("QuickPay.energy.title", "QuickPay.energy.build", "QuickPay.toBuild", NavigationPageIndex.Build);
        else Advise("QuickPay.energy.title", "QuickPay.energy.wait", "Common.ok", NavigationPageIndex.None);
        Listeners.On(PropertyUtils.EnergyChangeEventName, CloseIfRested);
    }

    private void ShowMoney()
    {
        _missingText.Value = Utils.FormatNum(Math.Max(0, ShortCutManager.Instance.QuickPayMoney - Global.userData.Money.Value));
        Advise("QuickPay.money.title", "QuickPay.money.spin", "QuickPay.toWheel", NavigationPageIndex.Wheel);
    }

    private void Advise(string title, string advice, string button, NavigationPageIndex destination)
    {
        _smallWin.titleText.Value = Language.GetText(title);
        _adviceText.Value = Language.GetText(advice);
        _smallWin.largeBtnText.Value = Language.GetText(button);
        _destination = destination;
    }

    private void CloseIfRested()
    {
        if (IsOpened && BetData.EnergyMoreOrEqualMulti) Close();
    }
}
