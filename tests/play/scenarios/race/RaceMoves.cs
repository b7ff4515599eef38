using Tidewarden.Client;

namespace Tidewarden.Play;

internal sealed class RaceMoves : RandomMoves
{
    private static readonly string[] Buttons =
    [
        "Captain/SpeedLeft", "Captain/SpeedRight", "Captain/TurnLeft", "Captain/TurnRight", "Rower/LeftButton", "Rower/RightButton",
        "Crew/SwitchSide", "Crew/SwitchCaptain", "Left/Help", "Right/Exit", "Bar/Open", "Course/Window/Open", "Frame/Ranking",
    ];

    private static readonly string[] News =
        ["race-skip", "race-skip", "race-cut", "race-lose 30", "race-lose 0", "race-start 20", "hang-up"];

    private static bool IsAboard => NodeSearch.Find("UIUnionCompetition") is not null;

    public override IEnumerable<string> ErrorsOfFaults =>
    [
        "TcpConnection:OnDataReceived:Server Close", ":Recv timeout, resending", "SendUdpLoginMsg:Recv beyond max times",
        "UnionCompetitionRestore Failed",
        "ErrorCode:144031", // the race was over before its question was answered
    ];

    public override IEnumerable<Errand> Errands =>
    [
        new("race", ["union-join"],
        [
            "server race-start 45", "jump Union", "Tabs/Race", "RacePage/Enter", "UIConfirmOption/RightBtn", "wait 12",
            "?UIUnionCompetitionBeCaptainNotify/Confirm", "Left/Help", "key escape", "Course/Window/Open", "key escape", "?Crew/SwitchCaptain",
            "?UIUnionCompetitionSwitchCaptain/List/2/Switch", "server race-skip", "wait 5", "server race-skip", "wait 6", "?BtnConfirm",
            "?Frame/Ranking", "key escape", "?Frame/Close", "server race-skip", "server race-skip", "server race-skip", "wait 3", "server race-skip",
            "server race-skip",
        ]),
    ];

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (1, InGame(Enter)),
        (4, () => Tap(Chance.Pick(Buttons))),
        (1, Hear),
    ];

    public override void Prepare()
    {
        if (Chance.Value < 0.4f) Do("server unlock family");
    }

    public override string Unrest() => UnionCompetitionModule.Instance.Model is null ? "" : "a race is on";

    public override bool Leave() => Tap("UIUnionCompetition/Exit");

    private void Enter()
    {
        if (IsAboard || !IsFree) return;
        if (Play.Server.Control.Run("union") == "none") Do("server union-join");
        Do($"server race-start {Chance.Pick([0, 5, 40])}");
        if (!Tap("NavUnion")) return;
        Do("wait 1");
        Do("remind-of-race");
        if (Tap("UIConfirmOption/RightBtn")) Do("wait 12"); // behind the curtain there is little to press
    }

    private void Hear()
    {
        if (!IsAboard) return;
        string news = Chance.Pick(News);
        if (news != "race-skip" || Play.Server.Control.Run("race") != "none") Do("server " + news);
    }
}
