using Tidewarden.Client;

namespace Tidewarden.Play;

/// <summary>The sea chart, and visits to islands.</summary>
public static class ChartSteps
{
    public static UIMapAerialViewResouceManager? Pages => UIMapAerialViewNew.Instance?.Node.Get<UIMapAerialViewResouceManager>();

    [Step("open-chart", "turns to the build page, presses the map button, and waits until the chart takes taps")]
    public static PlaySession OpenChart(this PlaySession play) => play.ToBuildPage().Click("MapAerialEntrance").ExpectChart();

    [Step("expect-chart", "the chart is at rest and takes taps; on this page, if one is given")]
    public static PlaySession ExpectChart(this PlaySession play, int page = 0) => play.Until(
        () => UIMapAerialViewNew.Instance is { IsAtRest: true } && GameStateMgr.Instance.InputEnabled
            && (page == 0 || (Pages!.CurrentShowScene == page && Math.Abs(Shown() - page) < 0.001)),
        () => Pages is null ? "there is no chart" : $"the chart is busy, or shows page {Shown()} and means page {Pages.CurrentShowScene}");

    [Step("turn-chart", "swipes to the next page (1) or to the one before (-1), and does not wait")]
    public static PlaySession TurnChart(this PlaySession play, int way) => play.Swipe(320, 569 + way * 150, 0, way * -300, 0.2);

    [Step("expect-no-chart", "the chart has gone, and the main screen takes input in this view")]
    public static PlaySession ExpectNoChart(this PlaySession play, string view = "Build") =>
        play.Until(() => UIMapAerialViewNew.Instance is null, () => "the chart is still there").ExpectView(view).ExpectInput()
            .Until(() => !Global.Camera!.Cloud.Visible, () => "a curtain is still drawn", limit: 1);

    [Step("visit", "opens a visit to somebody (server somebody), as a place does that gives no way back")]
    public static PlaySession Visit(this PlaySession play, string who)
    {
        RelationData? player = null;
        FriendMgr.Instance.GetUserInfo(int.Parse(play.Server.Control.Run($"somebody {who}"), null), found => player = found);
        play.Until(() => player is not null, () => "the server knows no such player");
        return play.Open(WinID.UICheckIsland, new CheckIslandInfo(new UserHeadInfo(player!.BaseData)));
    }

    [Step("expect-visit", "a visited island has risen with its land and its window's buttons: this one, if an id is given")]
    public static PlaySession ExpectVisit(this PlaySession play, int island = 0) => play.Until(
        () => Global.friendIsland is { Visible: true, Data: { } data } view && (island == 0 || data.islandId == island)
            && view.ShownIslandId == data.islandId && Vector3.Distance(view.Node.Position, MainSceneLayout.VisitSite) < 0.01f,
        () => $"the visit shows island {Global.friendIsland?.Data?.islandId}").ExpectView("CheckIsland").Expect("UI_CheckIsland/Leave").Seconds(0.3);

    /// <summary>The page in the middle of the screen; it may lie between two.</summary>
    public static float Shown() => 1 - Pages!.Node.Find("Pages")!.Rect!.AnchoredPosition.Y / MapConstDefine.ThemeDesignHeight;
}
