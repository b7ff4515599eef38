namespace Tidewarden.Client;

/// <summary>The star exchange: what spare cards can be traded for.</summary>
[EndsWith(ActivityName.GuardCardExchange)]
public sealed class UIGuardCardBoxExchange : UIWin
{
    [Bound] private Text _extraStarText = null!, _timeText = null!;
    [Bound] private Button _ruleButton = null!;

    /// <summary>For the offers 1, 2 and so on.</summary>
    [Bound] private List<GuardCardExchangeItem> _rows = [];

    private static GuardCardMgr Cards => GuardCardMgr.Instance;

    protected override void OnAwake() => _ruleButton.Clicked += static () => UIManager.Open(WinID.UIGuardCardExchangeStrategy);

    protected override void OnWinEnable()
    {
        Listeners.On(EventNames.GuardCardExchangeSucc, SetStars);
        Run(ActivityCountDown.Show(ActivityName.GuardCardExchange, _timeText, "GuardCard.Exchange.actTime", showsEnd: true));
    }

    protected override void OnOpen(object? openParams)
    {
        ActivityCenterMgr.Instance.RefreshActivityNotice(ActivityName.GuardCardExchange);
        _rows.ForEach(static row => row.Node.SetActive(false));
        Run(ShowOffers());
    }

    protected override void OnClose()
    {
        base.OnClose();
        Cards.RefreshExchangeBoxNotice();
    }

    private void SetStars() => _extraStarText.Value = $"{Cards.ExtraStarNum}";

    private IEnumerator ShowOffers()
    {
        SetStars();
        yield return Cards.RequestExchangeData();
        SetStars();
        for (int i = 0; i < _rows.Count; i++)
        {
            if (Cards.guardCardExchangeItemDataDic.TryGetValue(i + 1, out GuardCardExchangeItemData? offer)) _rows[i].SetItem(offer);
        }

        foreach (int group in Cards.ExchangeGroupCardID.Keys)
            Run(Cards.DownloadCardPicture(Cards.cardGroupDataDict[group]));
    }
}
