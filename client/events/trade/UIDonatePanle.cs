namespace Tidewarden.Client;

/// <summary>Gives a friend one prop.</summary>
public sealed class UIDonatePanle : UIWin, IServesActivity
{
    [Bound] private PlayerInfoUI _selfInfoUI = null!, _friendInfoUI = null!;
    [Bound] private PropChooseComponet _propChooseComponet = null!;
    [Bound] private UISmallWin _uiSmallWin = null!;

    private TradeInfo? _tradeInfo;

    public string? Activity => _tradeInfo is { } info ? TradeModule.Of(info.tradeSrc)?.Activity : null;

    protected override void OnAwake() => _uiSmallWin.largeBtn.Clicked += OnSend;

    protected override void OnOpen(object? openParams)
    {
        if (openParams is not TradeInfo info) return;
        _tradeInfo = info;
        _uiSmallWin.ShowBtns();
        _uiSmallWin.titleText.Value = Language.GetText("Trade.SendPanel.Title", TradeSystemMgr.Instance.GetTradePropertyName(info.tradeSrc));
        _uiSmallWin.largeBtnText.Value = Language.GetText("Trade.SendPanel.Send");
        _selfInfoUI.Init(Global.userData.BaseData);
        _friendInfoUI.Init(info.friendData.BaseData);
        _propChooseComponet.Init(info.tradeSrc, PropChooseSource.Send, 0, TradeType.SendFriend);
    }

    [WindowSample(WinID.UIDonatePanel)]
    private static TradeInfo Sample() => UITradePanel.SampleOf(TradeType.SendFriend);

    private void OnSend()
    {
        TradeSystemMgr trades = TradeSystemMgr.Instance;
        if (_tradeInfo is not { } info) return;
        if (_propChooseComponet.choosePropId < 1)
            TopTip.Show(Language.GetText("Trade.SendPanel.NoChooseTips", trades.GetTradePropertyName(info.tradeSrc)));
        else
            trades.SendFriendProp(info.friendData.Uid, trades.GetTradePropertyKey(info.tradeSrc), _propChooseComponet.choosePropId);
    }
}
