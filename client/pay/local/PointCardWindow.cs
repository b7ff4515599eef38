namespace Tidewarden.Client;

/// <summary>What the three card windows share: the card, the channel's icon, and a way back that the back key takes too.</summary>
public abstract class PointCardWindow : UIWin<VieLocalPayParam>
{
    [Bound] private Button _closeButton = null!;
    [Bound] private Button? _cancelButton;
    [Bound] private Button _confirmButton = null!;
    [Bound] private Image? _titleIcon;

    private GameAssetRequest? _titleIconRequest;

    protected VieLocalPayParam Card { get; private set; } = null!;

    protected abstract ReportAction OpeningAction { get; }

    public override void HandlerForBackButton() => Cancel();

    protected static string InDong(string digits) => Utils.FormatMoneyString(digits) + "VND";

    protected abstract void ShowCard();

    protected abstract void Confirm();

    /// <summary>Back to the entry of the card.</summary>
    protected virtual void Cancel()
    {
        CoroutineProxy.Start(UIUpayPointCardRechargePanel.Show(Card, Card.PanelCloseCallback));
        Close();
    }

    protected override void OnAwake()
    {
        _closeButton.Clicked += Cancel;
        _cancelButton?.Clicked += Cancel;
        _confirmButton.Clicked += Confirm;
    }

    protected sealed override void OnOpen(VieLocalPayParam card)
    {
        Card = card;
        LocalPayManager.Instance.ReportLocalPayData(OpeningAction, Card.Modules, "");
        ShowCard();

        // The window is used again, perhaps for another channel.
        Utils.UnloadDynamicSpriteRequest(_titleIconRequest);
        _titleIconRequest = null;
        if (_titleIcon is not null && PayController.GetLocalPayChannel() == PayController.ChannelType.UpayPointCard)
            Run(LocalPayManager.Instance.SetTitleIconSpite(_titleIcon, null, request => _titleIconRequest = request));
    }

    protected override void OnWinDestroy() => Utils.UnloadDynamicSpriteRequest(_titleIconRequest);

    [WindowSample(WinID.UIUpayPointCardRechargePanel)]
    [WindowSample(WinID.UIUpayPointCardRechargeConfirmPanel)]
    [WindowSample(WinID.UIUpayPointCardThirdConfirmPanel)]
    internal static VieLocalPayParam Sample()
    {
        var card = new VieLocalPayParam("20000", new ReportModules(ReportPrimaryModuleID.pay), static _ => { }, null);
        card.SetPayDetailInfo("50000", "111122223333", "1001");
        return card;
    }
}
