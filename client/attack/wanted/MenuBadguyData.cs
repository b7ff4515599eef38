namespace Tidewarden.Client;

/// <summary>The revenge window's entry of the menu.</summary>
public sealed class MenuBadguyData() : MenuFunctionData(FunctionType.Badguy, ReportEntranceClickModuleID.villain)
{
    public override IEnumerator OnClick() => UIManager.Instance.OpenWin(WinID.UIBadMan);
}
