namespace Tidewarden.Client;

/// <summary>Sells levels for diamonds, and shows what they bring.</summary>
[EndsWith(ActivityName.Pass)]
public sealed class UIPassBuyBoost : UIWin
{
    private const float LayoutSeconds = 0.05f, ScrollSeconds = 0.3f;

    private static readonly ReportModules Modules = new(ReportPrimaryModuleID.action, ReportSecondaryModuleID.Pass);

    [Bound] private Button _closeBtn = null!;
    [Bound] private Button _addBtn = null!;
    [Bound] private Button _minsBtn = null!;
    [Bound] private Button _buyBtn = null!;
    [Bound] private Text _buyNum = null!;
    [Bound] private Text _price = null!;
    [Bound] private Node _listContent = null!;
    [Bound] private Template _rewardItemPrefab = null!;
    [Bound] private ScrollView _scrollRect = null!;
    [Bound] private Text _tips = null!;
    [Bound] private Sprite _addSprite = null!;

    /// <summary>Shown while no further level can be added. The button can still be pressed then, and says why.</summary>
    [Bound] private Sprite _addLockedSprite = null!;

    private readonly List<UIPassRewardItem> _items = [];
    private int _times = 1, _maxBuyTime = 99;

    /// <summary>In diamonds; 0 until the products have come.</summary>
    private long _unitPrice;

    private static PassMgr Mgr => PassMgr.Instance;
    private static PassRuntimeData Data => PassMgr.Instance.Data;

    private long Cost => _times * _unitPrice;

    protected override void OnAwake()
    {
        _closeBtn.Clicked += CloseWithoutParam;
        _addBtn.Clicked += OnAddButtonClicked;
        _minsBtn.Clicked += () => Choose(_times - 1);
        _buyBtn.Clicked += OnBuyButtonClicked;
    }

    protected override void OnWinEnable() => Listeners.On(EventNames.PaySucc, OnPaySuccess);

    protected override void OnOpen(object? openParams)
    {
        _maxBuyTime = Data.MaxLevel - Data.CurrentLevel;
        _unitPrice = 0;
        _buyBtn.Interactable = false;
        Choose(1);
        Run(ShowPrice());
    }

    private IEnumerator ShowPrice()
    {
        if (!ProductMgr.Instance.IsDataBack(false)) yield return ProductMgr.Instance.WaitForData();
        _unitPrice = ProductMgr.Instance.GetPropItem(PropertyNames.PassBoostItem).FullPrice;
        if (_unitPrice < 1)
        {
            Debug.LogError("Can't find ShopItem [passBoostItem].");
            Close();
            yield break;
        }

        _buyBtn.Interactable = true;
        RefreshButton();
    }

    private void Choose(int times)
    {
        _times = times;
        RefreshButton();
        RefreshList();
    }

    private void RefreshButton()
    {
        _minsBtn.Interactable = _times >= 2;
        _addBtn.Node.Get<Image>()?.Sprite = _times < _maxBuyTime ? _addSprite : _addLockedSprite;
        _buyNum.Value = $"{_times}";
        _price.Value = _unitPrice > 0 ? Utils.FormatNum(Cost) : "";
        _tips.Value = Language.GetText("UIPass.BuyBoost.Tips", Data.CurrentLevel + _times - 1);
    }

    private void RefreshList()
    {
        int last = Math.Min(Data.CurrentLevel + _times, Data.MaxLevel) - 1;
        RewardData preview = Data.GetAllRewardByLevel(last, Data.CurrentLevel, checkIsGot: true, includeFree: true);
        Rect content = _listContent.EnsureRect();
        float height = content.Height;
        UIPassRewardItem.Fill(_items, _rewardItemPrefab, _listContent, preview.RewardList, canShowDetail: true);
        Tween.StopAll(this);
        Tween.After(LayoutSeconds, () =>
        {
            if (content.Height <= height || height <= 0) return;
            _scrollRect.VerticalPosition = 1 - height / content.Height;
            Tween.To(() => _scrollRect.VerticalPosition, position => _scrollRect.VerticalPosition = position, 0, ScrollSeconds).For(this);
        }).For(this);
    }

    private void OnAddButtonClicked()
    {
        if (_times >= _maxBuyTime) TopTip.Show(Language.GetText("UIPass.BuyBoost.BuyLimit"));
        else Choose(_times + 1);
    }

    private void OnBuyButtonClicked()
    {
        if (!Mgr.IsEventOnline)
        {
            Mgr.ShowEventEndTips(CloseWithoutParam);
            return;
        }

        ReportHelper.ReportToDataCenter(new ReportOptionalData(ReportAction.ClickTrade, ReportOperationType.Active, Modules));
        if (Global.userData.Diamond.Value >= Cost)
        {
            StartBoost();
            return;
        }

        TopTip.Show(Language.GetText("UIPass.BuyBoost.NoDiamond"));
        UIPayVerify.Show(Cost, Modules);
    }

    // Diamonds have come, perhaps enough.
    private void OnPaySuccess()
    {
        UIManager.Instance.CloseWin(WinID.UIPayVerify);
        if (Global.userData.Diamond.Value >= Cost) StartBoost();
    }

    private void StartBoost()
    {
        if (!_buyBtn.Interactable) return;
        _buyBtn.Interactable = false;
        Mgr.Run(Mgr.ReqBuyBoost(_times, succeeded =>
        {
            if (IsDestroyed) return;
            _buyBtn.Interactable = true;
            if (succeeded) Close();
        }));
    }
}
