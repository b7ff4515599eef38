namespace Tidewarden.Client;

/// <summary>The settings' entry of the menu. Its dot means an answer to the player's feedback.</summary>
public sealed class MenuSettingData : MenuFunctionData
{
    public MenuSettingData() : base(FunctionType.Setting, ReportEntranceClickModuleID.Setting) =>
        CoroutineProxy.Start(FeedbackPanel.InitNotice());

    public override IEnumerator OnClick() => UIManager.Instance.OpenWin(WinID.SettingsPanel);

    public override bool SetupNotice(Action<MenuFunctionNoticeInfo> handler)
    {
        bool isAnswered = Global.IsInternationalVersion && FeedbackPanel.FeedbackNoticeVisible;
        handler(new MenuFunctionNoticeInfo(isAnswered, 1, isShowSpecialNotice: false));
        return isAnswered;
    }
}
