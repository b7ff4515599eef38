namespace Tidewarden.Client;

/// <summary>One offer of the star exchange.</summary>
public sealed class GuardCardExchangeItem : Component
{
    [Bound] private RewardPreviewItem _reward = null!;
    [Bound] private Text _priceText = null!, _nameText = null!, _processText = null!;
    [Bound] private Button _exchangeButton = null!;
    [Bound] private Node _exchangedMark = null!;

    private readonly Listeners _listeners = new();
    private GuardCardExchangeItemData? _data;

    public void SetItem(GuardCardExchangeItemData data)
    {
        _data = data;
        Node.SetActive(true);
        RewardDetailData reward = data.rewardDetailData;
        _reward.SetItem(reward);
        _priceText.Value = $"{data.NeedStar}";
        _nameText.Value = PropertyUtils.GetPropertyNameText(reward.PropertyKey, reward.SubKey);
        SetProcess();
    }

    protected override void Awake() => _exchangeButton.Clicked += () => UIManager.Open(WinID.UIGuardCardBoxExchangeChoosePanle, _data);

    protected override void OnEnable()
    {
        _listeners.On<GuardCardExchangeItemData>(EventNames.GuardCardExchangeSucc, taken =>
        {
            if (taken.exchangeId == _data?.exchangeId) SetProcess();
        });
    }

    protected override void OnDisable() => _listeners.Clear();

    private void SetProcess()
    {
        if (_data is null) return;
        _processText.Value = _data.ExchangeProcessStr;
        _exchangeButton.Node.SetActive(!_data.IsExchangeLimit);
        _exchangedMark.SetActive(_data.IsExchangeLimit);
    }
}
