namespace Tidewarden.Client;

/// <summary>The message center's entry of the menu. Its notice counts the rewards and mails that wait.</summary>
public sealed class MenuMessageCenterData() : MenuFunctionData(FunctionType.MessageCenter, ReportEntranceClickModuleID.Message)
{
    private const int MostShown = 99;

    public override IEnumerator OnClick() => MessageCenterMgr.Instance.ShowByClick(needRequestData: true);

    public override bool SetupNotice(Action<MenuFunctionNoticeInfo> handler)
    {
        int count = MessageCenterMgr.Instance.systemRewardCount + MessageCenterMgr.Instance.canHandleMailCount;
        handler(new MenuFunctionNoticeInfo(count > 0, count > MostShown ? $"{MostShown}+" : $"{count}", isShowSpecialNotice: false));
        return count > 0;
    }
}
