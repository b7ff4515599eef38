namespace Tidewarden.Client;

/// <summary>Buys what the window offers at the moment.</summary>
public sealed class ScratchQuickBuy : Component
{
    [Bound] private Button _quickBuyBtn = null!;
    [Bound] private Text _discountPrice = null!;
    [Bound] private Text _priceText = null!;
    [Bound] private Animator _btnAnim = null!;
    [Bound] private Node _subsidyGo = null!;

    private int _price;
    private MyScratchCardBuyType _buyType = MyScratchCardBuyType.None;

    /// <param name="discount">The price without the discount, shown beside the new one; hidden below 1.</param>
    public void SetPrice(int price, int discount, MyScratchCardBuyType type)
    {
        _price = price;
        _buyType = type;
        _priceText.Value = $"{price}";
        _discountPrice.Value = $"{discount}";
        HideDiscount(discount < 1);
        _quickBuyBtn.Node.SetActive(true);
        _subsidyGo.SetActive(true);
        if (_btnAnim.IsRunning) _btnAnim.SetTrigger("ShakeAppear");
        Report(ReportAction.PanelExposure);
    }

    public void HideBtn()
    {
        HideDiscount(true);
        _quickBuyBtn.Node.SetActive(false);
        _subsidyGo.SetActive(false);
    }

    public void HideDiscount(bool hide) => _discountPrice.Node.Parent!.SetActive(!hide);

    protected override void Awake() => _quickBuyBtn.Clicked += OnClick;

    private void OnClick()
    {
        if (_buyType == MyScratchCardBuyType.None)
        {
            HideBtn();
            Debug.LogError("[ScratchCard] Error Buy Type!");
            return;
        }

        Report(ReportAction.ClickTrade);
        if (Global.userData.Diamond.Value < _price)
            UIPayVerify.Show(_price, new ReportModules(ReportPrimaryModuleID.action, ReportSecondaryModuleID.ScratchCard));
        else
            CoroutineProxy.Start(ScratchCardMgr.Instance.Buy(_buyType));
    }

    private void Report(ReportAction action) =>
        ReportHelper.ReportActivity(ReportSecondaryModuleID.ScratchCard, action, ReportOperationType.None, $"{(int)_buyType}");
}
