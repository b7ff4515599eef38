namespace Tidewarden.Client;

/// <summary>A card that is asked for or given.</summary>
public sealed class UIUnionDonationCardItem : Component
{
    private const int AlphabeticNameSize = 32, WideNameSize = 44;

    // By card type; a type beyond a list takes its last entry.
    [Bound] private List<Sprite> _backgrounds = [];
    [Bound] private List<Color> _nameColors = [];
    [Bound] private Image _left = null!, _right = null!;
    [Bound] private Node _selectBg = null!, _exchangeIcon = null!;
    [Bound] private Button _button = null!;
    [Bound] private UICdnImage _picture = null!;
    [Bound] private Text _nameText = null!;
    [Bound] private List<Node> _stars = [];

    private Action<UIUnionDonationCardItem>? _clickCallback;

    public GuardCardCardData CardData { get; private set; } = new(0, 0, null);

    /// <param name="clickCallback">Null for a card that ignores clicks.</param>
    public void SetItem(GuardCardCardData card, Action<UIUnionDonationCardItem>? clickCallback)
    {
        CardData = card;
        _clickCallback = clickCallback;
        SetSelectStatus(false);
        _nameText.Size = LanguageController.IsCurrentAlphabeticLanguage() ? AlphabeticNameSize : WideNameSize;
        GuardCardMgr.Instance.SetCardPicture(_picture, card);
        _left.Sprite = _right.Sprite = ForType(_backgrounds);
        _nameText.Value = card.Name;
        _nameText.Color = ForType(_nameColors);
        _exchangeIcon.SetActive(card.IsExchangeableGoldCard);
        for (int i = 0; i < _stars.Count; i++) _stars[i].SetActive(i < card.StarNum);
    }

    public void SetSelectStatus(bool selected) => _selectBg.SetActive(selected);

    protected override void Awake()
    {
        _button.Clicked += () =>
        {
            if (_clickCallback is null) return;
            _clickCallback(this);
            SetSelectStatus(true);
        };
    }

    private T ForType<T>(List<T> byType) => byType[Math.Min((int)CardData.CardType, byType.Count - 1)];
}
