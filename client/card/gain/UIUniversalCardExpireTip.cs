namespace Tidewarden.Client;

/// <summary>How long the wild card lasts. Its parameter is called back when it closes.</summary>
public sealed class UIUniversalCardExpireTip : UIWin
{
    [Bound] private UISmallWin _contentWin = null!;

    private Action? _callBackAction;

    /// <summary>A routine. The callback comes once, also when the window cannot open.</summary>
    public static IEnumerator Show(Action? callback)
    {
        yield return UIManager.Instance.OpenWin(WinID.UIUniversalCardExpireTip, null, callback);
        if (!UIManager.Instance.IsWinOpened(WinID.UIUniversalCardExpireTip)) callback?.Invoke();
    }

    protected override void OnAwake()
    {
        _contentWin.closeBtn.Clicked += CloseWithoutParam;
        _contentWin.largeBtn.Clicked += CloseWithoutParam;
    }

    protected override void OnOpen(object? openParams)
    {
        Action? replaced = _callBackAction;
        _callBackAction = openParams as Action;
        replaced?.Invoke();
        _contentWin.titleText.Value = Language.GetText("GuardCard.Wild.Title");
        _contentWin.largeBtnText.Value = Language.GetText("GuardCard.Wild.Use");
        Run(CountDown());
    }

    protected override void OnClose()
    {
        base.OnClose();
        StopRoutines();
        Action? callback = _callBackAction;
        _callBackAction = null;
        callback?.Invoke();
    }

    private IEnumerator CountDown()
    {
        // The server's answer may still be on its way.
        while (GuardCardMgr.Instance.UniversalCardReduceTime <= 0) yield return null;
        while (GuardCardMgr.Instance.UniversalCardReduceTime > 0) yield return null;
        Close();
    }
}
