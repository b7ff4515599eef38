namespace Tidewarden.Client;

/// <summary>Chooses the spare cards that pay for an offer.</summary>
[EndsWith(ActivityName.GuardCardExchange)]
public sealed class UIGuardCardBoxExchangeChoosePanle : UIWin
{
    private const int CardsARow = 2;

    [Bound] private Button _chooseAllButton = null!, _exchangeButton = null!;
    [Bound] private VirtualList _list = null!;
    [Bound] private Image _progressFill = null!;
    [Bound] private Text _progressText = null!;
    [Bound] private RewardPreviewItem _reward = null!;
    [Bound] private Node _noCardTip = null!, _scrollArea = null!;

    /// <summary>The cards of each row.</summary>
    private readonly List<GuardCardExchangeCardItemContainerData> _cardItemContainerDataDic = [];
    private GuardCardExchangeItemData? _itemData;
    private CardChoice _choice = new();

    protected override void OnAwake()
    {
        _chooseAllButton.Clicked += ChooseAll;
        _exchangeButton.Clicked += Exchange;
        _list.OnRequestItem = item =>
        {
            var row = item.Node.Require<GuardCardExchangeCardItemContainer>();
            row.SetItem(_cardItemContainerDataDic[item.Index], CardNumChange, _choice.Copies);
        };
    }

    protected override void OnOpen(object? openParams)
    {
        _itemData = openParams as GuardCardExchangeItemData;
        GuardCardMgr.Instance.SetupExchangeCardData();
        _choice = new CardChoice();
        _cardItemContainerDataDic.Clear();
        foreach (GuardCardCardData[] row in GuardCardMgr.Instance.exchangeCardDataList.Chunk(CardsARow))
            _cardItemContainerDataDic.Add(new GuardCardExchangeCardItemContainerData(row));
        _noCardTip.SetActive(_cardItemContainerDataDic.Count == 0);
        _scrollArea.SetActive(_cardItemContainerDataDic.Count > 0);
        _list.Rebuild(_cardItemContainerDataDic.Count);
        _reward.SetItem(_itemData?.rewardDetailData);
        SetProgress();
    }

    protected override void OnClose()
    {
        base.OnClose();
        _cardItemContainerDataDic.Clear();
    }

    [WindowSample(WinID.UIGuardCardBoxExchangeChoosePanle)]
    private static GuardCardExchangeItemData Sample() => GuardCardExchangeItemData.Sample();

    private void CardNumChange(GuardCardCardData card, bool isAdded)
    {
        _choice.Change(card, isAdded);
        SetProgress();
    }

    private void SetProgress()
    {
        int price = _itemData?.NeedStar ?? 0;
        _progressFill.Fill = price > 0 ? Math.Min(1, (float)_choice.Stars / price) : 0;
        _progressText.Value = $"{_choice.Stars}/{price}";
        _exchangeButton.Interactable = _choice.Stars >= price && price > 0;
    }

    private void ChooseAll()
    {
        if (_itemData is null) return;
        if (!_choice.TryReach(_itemData.NeedStar, GuardCardMgr.Instance.exchangeCardDataList))
        {
            TopTip.Show(Language.GetText("GuardCard.Exchange.ChooseCard.Toptip"));
            return;
        }

        SetProgress();
        EventCenter.Invoke(EventNames.GuardCardChooseAllCard, _choice.Copies);
    }

    private void Exchange()
    {
        if (_itemData is not { } offer || _choice.Stars < offer.NeedStar) return;
        if (_choice.Stars > offer.NeedStar)
        {
            var tip = new GuardCardExchangeStarTipData(_choice.Stars - offer.NeedStar, _choice.Copies, offer.exchangeId);
            UIManager.Open(WinID.UIGuardCardExchangeStarTip, tip);
            return;
        }

        Close();
        CoroutineProxy.Start(GuardCardMgr.Instance.RequestExchangeReward(_choice.Copies, offer.exchangeId));
    }
}
