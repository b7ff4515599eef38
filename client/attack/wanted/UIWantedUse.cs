namespace Tidewarden.Client;

/// <summary>Shows the poster and asks whether it shall go up.</summary>
public sealed class UIWantedUse : UIWin<WantedBuyParam>
{
    private const int NameWidth = 6;

    [Bound] private UISmallWin _baseWin = null!;
    [Bound] private Text _wantedTipText = null!;
    [Bound] private HeadImage _head = null!;

    protected override void OnAwake()
    {
        _baseWin.largeBtn.Clicked += OnUseClick;
        _baseWin.ShowBtns(false);
    }

    protected override void OnOpen(WantedBuyParam param)
    {
        BadmanMgr.Instance.wantedBuyParam = param;
        _wantedTipText.Value = Language.GetText("UI.Wanted.UseNotice", Text.Literal(Utils.ShortenNick(param.Name, NameWidth)));
        _baseWin.largeBtnText.Value = Language.GetText("UI.Wanted.Use");
        _head.SetHead(Global.currentFriendsHeadData.headUrl);
    }

    [WindowSample(WinID.UIWantedUse)]
    private static object Sample() => new WantedBuyParam("7", "Captain Wren");

    private void OnUseClick()
    {
        GameStateUtils.ActiveLoadingUntil(BadmanMgr.Instance.UseWanted());
        Close();
    }
}
