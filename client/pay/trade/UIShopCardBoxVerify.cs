namespace Tidewarden.Client;

/// <summary>Confirms card boxes: how many cards one holds, of how many stars, and how many boxes.</summary>
public sealed class UIShopCardBoxVerify : TradeConfirmWindow
{
    private static readonly Dictionary<int, (int Least, int Most)> StarsOfBox = new() { [1] = (1, 2), [2] = (3, 4), [3] = (4, 5) };

    [Bound] private TradeTimes _tradeTimes = null!;
    [Bound] private TradeCost _cost = null!;
    [Bound] private UICardBoxVerifyCardDisplay _leftCard = null!;
    [Bound] private UICardBoxVerifyCardDisplay _rightCard = null!;
    [Bound] private Text _cardNumText = null!;

    /// <summary>The player's counters, of which only that of the price's currency shows.</summary>
    [Bound] private Node _diamonds = null!, _coins = null!;

    protected override int Times => _tradeTimes.Times;

    protected override void Fill()
    {
        int boxType = Item.RewardDetail.SubKey;
        int extra = GuardCardMgr.Instance.GetExtraSendNum(boxType);
        bool inCoins = Item.GetCostCurrencyType() == CostCurrencyType.Money;
        _coins.SetActive(inCoins);
        _diamonds.SetActive(!inCoins);
        _tradeTimes.Init(Item, cost => _cost.Show(Item, Times, cost));
        int usual = GuardCardMgr.Instance.GetGuardCardBoxNum(boxType);
        _cardNumText.Value = extra > 0 ? $"{usual}+{extra}" : $"{usual}";
        if (!StarsOfBox.TryGetValue(boxType, out var stars)) return;
        _leftCard.SetCardStar(stars.Least);
        _rightCard.SetCardStar(stars.Most);
    }

    [WindowSample(WinID.UIShopCardBoxVerify)]
    private static TradeController.Param Sample() => Sample(ShopType.GuardCardBoxMoney, PropertyNames.GuardCardBox, 1, 2, 900_000);
}

/// <summary>A card's back with so many stars; from four on it is a special one.</summary>
public sealed class UICardBoxVerifyCardDisplay : Component
{
    private const int SpecialFrom = 4;

    [Bound] private Node _starParent = null!;
    [Bound] private Node _normalBg = null!;
    [Bound] private Node _specialBg = null!;

    public void SetCardStar(int starNum)
    {
        _normalBg.SetActive(starNum < SpecialFrom);
        _specialBg.SetActive(starNum >= SpecialFrom);
        for (int i = 0; i < _starParent.Children.Count; i++) _starParent.Children[i].SetActive(i < starNum);
    }
}
