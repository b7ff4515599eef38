namespace Tidewarden.Client;

/// <summary>A group's title, with the time that its offer still runs.</summary>
public sealed class UIShopTitle : ShopClock
{
    [Bound] private Text _titleText = null!;
    [Bound] private Text _countTimeText = null!;
    [Bound] private Node _timeParent = null!;

    private readonly Listeners _listeners = new();
    private ShopGroupType _type;
    private Action? _onEnded;

    public override int RemainTime => _type == ShopGroupType.AchievePackage ? Achievement.LeftSecond : ProductMgr.Instance?.GetExpireTime(_type) ?? 0;

    /// <summary>A local channel gives no bonus, so a sale of diamonds may be none for the player.</summary>
    private bool IsOnSale =>
        ProductMgr.Instance.IsShopGroupInDiscount(_type, send: true) || ProductMgr.Instance.IsShopGroupInDiscount(_type, send: false);

    private static ActivityData Achievement => ActivityCenterMgr.Instance.GetActDataByID(ActivityName.AchievePackage);

    /// <param name="onEnded">Called when an offer ends under the player's eyes.</param>
    public void SetTitle(ShopGroupType type, Action? onEnded = null)
    {
        _type = type;
        _onEnded = onEnded;
        _titleText.Value = Language.GetText($"UIShop.groupTitle{(int)type}");
        StartTimer();
    }

    public void StartTimer()
    {
        _timeParent.SetActive(RemainTime > 0 && (_type == ShopGroupType.AchievePackage || IsOnSale));
        string key = _type == ShopGroupType.AchievePackage ? "UIShop.AchieveGiftBag.LeftTime" : "UI.Shop.countdownDis";
        if (_timeParent.Active) StartCounting(_countTimeText, Language.GetText(key));
    }

    protected override void Awake() => _listeners.On(EventNames.LocalPaymentChannelChange, StartTimer);

    protected override void OnDestroy() => _listeners.Clear();

    protected override void OnRunOut()
    {
        _timeParent.SetActive(false);
        _onEnded?.Invoke();
        TimeOutProcess();
    }

    private void TimeOutProcess()
    {
        if (_type == ShopGroupType.AchievePackage) Achievement.RefreshStatus(isActiveStatusChange: true);
    }
}
