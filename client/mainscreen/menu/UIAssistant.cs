namespace Tidewarden.Client;

/// <summary>Tells how to get more of something. So far it knows only stars.</summary>
public sealed class UIAssistant : UIWin
{
    [Bound] private UISmallWin _smallWin = null!;
    [Bound] private Text _starsText = null!;

    public enum Scene { Star = 2 }

    protected override void OnAwake() => _smallWin.largeBtn.Clicked += () =>
    {
        Close();
        NavigationMgr.Instance.JumpToAssignedPage(NavigationPageIndex.Build);
    };

    protected override void OnOpen(object? openParams)
    {
        _starsText.Value = Global.userData.Star.ValueText;
        _smallWin.largeBtnText.Value = Language.GetText("QuickPay.toBuild");
    }
}
