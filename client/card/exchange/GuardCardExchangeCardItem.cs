namespace Tidewarden.Client;

/// <summary>Chooses how many spare copies of a card are given away.</summary>
public sealed class GuardCardExchangeCardItem : Component
{
    [Bound] private Template _cardItemPrefab = null!;
    [Bound] private Node _cardParent = null!;
    [Bound] private Button _plusButton = null!, _minusButton = null!;
    [Bound] private Text _chosenText = null!;

    private readonly Listeners _listeners = new();
    private GuardCardCardItem? _cardItem;
    private GuardCardCardData _data = null!;
    private int _curCardNum;

    private Action<GuardCardCardData, bool>? _cardChangeAction;

    public void SetItem(GuardCardCardData card, Action<GuardCardCardData, bool> onChange, Dictionary<int, int> chosen)
    {
        _data = card;
        _cardChangeAction = onChange;
        Node.Name = $"{card.Id}";
        _cardItem ??= _cardItemPrefab.Instantiate<GuardCardCardItem>(_cardParent);
        _cardItem.SetItem(card, enableClick: false, showNum: true, showBestCardEffect: false);
        Show(chosen.GetValueOrDefault(card.Id));
    }

    protected override void Awake()
    {
        _plusButton.Clicked += () => Change(1);
        _minusButton.Clicked += () => Change(-1);
    }

    protected override void OnEnable()
    {
        _listeners.On<Dictionary<int, int>>(EventNames.GuardCardChooseAllCard, chosen =>
        {
            if (chosen.TryGetValue(_data.Id, out int count)) Show(count);
        });
    }

    protected override void OnDisable() => _listeners.Clear();

    private void Change(int by)
    {
        int count = _curCardNum + by;
        if (count < 0 || count > _data.LeftNum) return;
        Show(count);
        _cardChangeAction?.Invoke(_data, by > 0);
    }

    private void Show(int count)
    {
        _curCardNum = count;
        _chosenText.Value = $"{count}";
        int left = _data.LeftNum - count;
        _cardItem!.SetNum(left > 0 ? $"+{left}" : "");
        _plusButton.Interactable = left > 0;
        _minusButton.Interactable = count > 0;
    }
}
