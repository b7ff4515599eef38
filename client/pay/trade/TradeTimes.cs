namespace Tidewarden.Client;

/// <summary>The stepper for how many are bought at once.</summary>
public sealed class TradeTimes : Component
{
    private const int MostCardBoxes = 5, UnitLimit = 100_000;

    [Bound] private Button _minusButton = null!;
    [Bound] private Button _plusButton = null!;
    [Bound] private Text _numText = null!;

    private ShopListItem _item = new();
    private Action<long>? _costChangeCallBack;

    public int Times { get; private set; } = 1;

    public void Init(ShopListItem item, Action<long>? costChangeCallBack)
    {
        _item = item;
        _costChangeCallBack = costChangeCallBack;
        Times = 1;
        SetBtnStatus();
    }

    /// <summary>To be called also when the price has changed.</summary>
    public void SetBtnStatus()
    {
        _minusButton.Interactable = Times > 1;
        _plusButton.Interactable = (!_item.HasDailyLimit || _item.buyTimesToday + Times < _item.MaxDailyLimit)
            && (_item.PropName == PropertyNames.GuardCardBox ? Times < MostCardBoxes : _item.BuyNumTotal * (Times + 1) < UnitLimit);
        _numText.Value = Utils.FormatNum(Times * _item.BuyNumTotal);
        _costChangeCallBack?.Invoke(Times * _item.UnitCost);
    }

    protected override void Awake()
    {
        _minusButton.Clicked += () => Step(-1);
        _plusButton.Clicked += () =>
        {
            if (Times * _item.BuyNumOriginal >= UnitLimit) TopTip.Show(Language.GetText("Quickpay.prop.limit"));
            else Step(1);
        };
    }

    private void Step(int by)
    {
        Times += by;
        SetBtnStatus();
        Tween.CompleteAll(_numText.Node);
        _numText.Node.PunchScale(new Vector3(0.2f), 0.2f, vibrato: 1);
    }
}
