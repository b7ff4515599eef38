namespace Tidewarden.Client;

/// <summary>
/// The build button counts what the player's coins would buy, also on its own page. The first guide leads there, so it has no padlock.
/// </summary>
[NavigationPage(NavigationName.Build)]
public sealed class NavigationBuildData(string id) : NavigationData(id)
{
    public override bool IsShowGreenNotice() => GreenNoticeNum() > 0;

    public override int GreenNoticeNum() => BuildMgr.Instance?.CanBuildNum ?? 0;

    public override bool IsSelectedHideDotNotice() => false;

    public override bool LockOnNoviceGuide() => false;
}
