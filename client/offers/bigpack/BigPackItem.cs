using System.Globalization;

namespace Tidewarden.Client;

/// <summary>One stage of the big pack: done, on sale, or locked.</summary>
public sealed class BigPackItem : Component
{
    private static readonly Vector3 TipOffset = new(0, 0.2f, 0);

    [Bound] private Node _stageImgGo = null!;
    [Bound] private Node _containerGo = null!;
    [Bound] private Button _buyBtn = null!, _freeLook = null!;
    [Bound] private RichText _buyText = null!;
    [Bound] private Node _lockGo = null!;
    [Bound] private Text _remainText = null!;
    [Bound] private Animator _anim = null!;
    [Bound] private Node _channelSelectTrans = null!;

    /// <summary>More are copied from the first.</summary>
    [Bound] private List<RewardPreviewItem> _rewardItemList = [];

    private readonly Listeners _listeners = new();
    private BigPackData.StagePackData _stageData = new();
    private LocalPayManager.CreateStatus _createStatus;

    private static int CurrentStage => BigPackMgr.Instance.BigPackData.CurrentStage;

    private ShopListItem Item => _stageData.ShopItem;
    private CostCurrencyType CostType => Item.GetCostCurrencyType();
    private bool IsFree => CostType == CostCurrencyType.Money && Item.FullPrice == 0;

    public void SetDataAndUI(BigPackData.StagePackData data)
    {
        _stageData = data;
        bool isDone = data.Stage < CurrentStage;
        _stageImgGo.SetActive(isDone);
        _containerGo.SetActive(!isDone);
        _containerGo.LocalScale = Vector3.One;
        if (isDone) return;
        FreshNum();
        _lockGo.SetActive(data.Stage > CurrentStage);
        Item.GetLocalReward().ShowByAutoLoadPreviewItem(_rewardItemList[0].Node, _rewardItemList[0].Node.Parent!, _rewardItemList);
        _buyText.Value = PriceText();
        Utils.SetCostly(_buyBtn, !IsFree, _freeLook);
        _buyText.OutlineColor = _buyBtn.Label!.OutlineColor;
        ShowLocalPayChannelGroup();
    }

    public void FreshNum() => _remainText.Value = $"{_stageData.TotalBuyTime - _stageData.hadBuyTime}/{_stageData.TotalBuyTime}";

    public void PlayBackImg() => Play("playBack");

    public void PlayUnlockAnim() => Play("playUnlock");

    /// <summary>Called by the clips at their ends.</summary>
    public void PauseAnim() => _anim.Enabled = false;

    public void ShowLocalPayChannelGroup()
    {
        if (CostType != CostCurrencyType.Cash || _stageData.Stage != CurrentStage || _createStatus != LocalPayManager.CreateStatus.NotCreated) return;
        CoroutineProxy.Start(UIPayChannelPullUpGroup.Show(_channelSelectTrans, Item.pid, status => _createStatus = status));
    }

    internal static void Report(
        ReportAction action, ReportOperationType operation, ReportPartnerType partner, BigPackData.StagePackData stage)
    {
        var record = new ReportOptionalData(action, operation, Modules(stage), partner);
        if (action != ReportAction.PanelExposure) record.PropId = stage.ProductId;
        record.SetExtraField(stage.LevelId.ToString(CultureInfo.InvariantCulture));
        ReportHelper.ReportToDataCenter(record);
    }

    protected override void Awake()
    {
        _anim.Enabled = false;
        _buyBtn.Clicked += PorcessBuyClick;
        _listeners.On(EventNames.LocalPaymentChannelChange, () =>
        {
            if (_stageData.Id != "" && _stageData.Stage >= CurrentStage && CostType == CostCurrencyType.Cash)
                SetDataAndUI(_stageData);
        });
    }

    protected override void OnDestroy() => _listeners.Clear();

    private static ReportModules Modules(BigPackData.StagePackData stage) =>
        new(ReportPrimaryModuleID.action, ReportSecondaryModuleID.giftPackage, ReportTernaryModuleID.BigPack, $"{stage.LevelId}");

    private void Play(string trigger)
    {
        _anim.Enabled = true;
        _anim.SetTrigger(trigger);
    }

    private string PriceText() => CostType switch
    {
        CostCurrencyType.Cash => Item.GetLocalPrice(),
        CostCurrencyType.Diamond => Utils.GetImgPriceRichText(Utils.FormatNum(Item.FullPrice), 0.5f, CostType),
        _ when IsFree => Language.GetText("UIBigPack.BuyText.Free"),
        _ => Utils.GetImgPriceRichText(Utils.ShortenPrice(Item.FullPrice), 0.5f, CostType),
    };

    private void PorcessBuyClick()
    {
        if (_stageData.Stage != CurrentStage)
        {
            UIShopItemDesc.Show(_buyBtn.Node.Position + TipOffset, Language.GetText("UIBigPack.UnlockTip"));
            return;
        }

        if (_stageData.hadBuyTime >= _stageData.TotalBuyTime)
        {
            BigPackMgr.Instance.AddBuyTime();
            return;
        }

        ShopListItem item = Item;
        bool inCash = CostType == CostCurrencyType.Cash;
        ReportAction action = inCash ? ReportAction.ClickPay : ReportAction.ClickTrade;
        ReportPartnerType partner = inCash ? LocalPayManager.Instance.GetCurrentReportChannel(item.pid) : ReportPartnerType.None;
        Report(action, ReportOperationType.Active, partner, _stageData);
        if (inCash) PayController.Pay(new PayController.Param { item = item, modules = Modules(_stageData) });
        else if (CostType == CostCurrencyType.Money && Global.userData.Money.Value < item.FullPrice)
            UIManager.Open(WinID.UIQuickPay, new QuickPaymentMoneyParam(item.FullPrice).SetReport(Modules(_stageData)));
        else TradeController.TradeGoods(new TradeController.Param(item, Modules(_stageData)));
    }
}
