namespace Tidewarden.Client;

/// <summary>An entry of the player's menu. Its name is the text "UI.menu.TYPE", its icon the menu's picture of that type.</summary>
public class MenuFunctionData(string type, ReportEntranceClickModuleID clickModuleID)
{
    public string Type => type;

    public ReportEntranceClickModuleID ClickModuleID => clickModuleID;

    public virtual bool IsShow() => true;

    public virtual void ProcessItemOnCreate(Node item) { }

    /// <summary>A routine; input is off until it ends.</summary>
    public virtual IEnumerator OnClick()
    {
        yield break;
    }

    /// <summary>Calls the handler once, and says whether any notice shows.</summary>
    public virtual bool SetupNotice(Action<MenuFunctionNoticeInfo> handler)
    {
        handler(new MenuFunctionNoticeInfo(isShowNumNotice: false, 1, isShowSpecialNotice: false));
        return false;
    }

    public static class FunctionType
    {
        public const string Friend = "friends", MessageCenter = "news", Setting = "settings", Badguy = "badguys", Rank = "Rank";
    }
}
