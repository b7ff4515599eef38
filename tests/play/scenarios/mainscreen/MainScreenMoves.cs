using Tidewarden.Client;

namespace Tidewarden.Play;

internal sealed class MainScreenMoves : RandomMoves
{
    private bool _hasSeals;

    /// <summary>A gift code that is typed a second time; a seal that flies as its event ends, which is made up for.</summary>
    public override IEnumerable<string> ErrorsOfFaults =>
        [$"code/reward/ ErrorCode:{(int)pb.ZALT_ERR.ECodeHadReward}", $"ErrorCode:{(int)pb.ZALT_ERR.EUserWeaponSealNotJoinActi}"];

    public override IEnumerable<Errand> Errands =>
    [
        new("back-after-long", ["old-version", "bonus back", "owe rebuild", "button-skins 3"], []), // these greet the player
        new("support", [],
        [
            "open SettingsPanel", "SettingsPanel/Help", "QuestionItem1", "QuestionItem5", "?Report/No", "?CustomerService", "?FeedbackPanel/Input",
            "type My shield is gone", "key enter", "?FeedbackPanel/Close", "?SmartFeedbackPanel/Close",
        ]),
        new("gift-code", [],
        [
            "open SettingsPanel", "SettingsPanel/Code", "BonusExchangePanel/Input", "type fairwinds", "key enter", "wait 2", "?BtnConfirm",
            "SubmitEmailPanel/Input", "type wren@example.com", "key enter", "SubmitEmailSuccPanel/Ok",
        ]),
        new("seal", ["activity start seal 5d", "befriend 4"],
            ["server next-spin seal", "WheelButton", "wait 8", "swipe 320 270 0 -130 0.3", "wait 3", "?ConfirmPanel/Confirm"]),
    ];

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (1, InGame(() => TapThrough(Chance.Pick<string[]>(
        [
            ["UIMenu/ShowCardBtn", "HeadFrameEditor/Button", "Frames/3"],
            ["UIMenu/settings", "SettingsPanel/Help", "CustomerService"],
            ["UIMenu/settings", "SettingsPanel/Code"],
        ])))),
        (1, InGame(() =>
        {
            DoIfPossible($"server next-spin {(_hasSeals ? "seal" : "destiny")}");
            Tap("WheelButton");
        })),
        (1, InGame(() => Do(_hasSeals ? "server send sealedMsg" : "server support-answer"))),
    ];

    private static bool IsInRound => RandomPlayer.IsPlaying && WheelSealMgr.Instance.AttackStatus != WheelSealMgr.Status.Default;

    public override void Prepare()
    {
        _hasSeals = Chance.Value < 0.3f;
        if (_hasSeals)
            Array.ForEach(["server island 5", $"server activity start seal {Chance.Pick(["1m", "1h"])}"], Do);
        if (Chance.Value < 0.2f) Do("server bonus back");
    }

    public override string Unrest() => IsInRound ? "a seal round is under way" : "";

    public override bool Leave()
    {
        if (PopupMgr.Instance.PopupActive) return false;
        if (IsInRound && AttackTargetPanel.Instance is { SliderPanelVisible: true })
            return Tap("AttackTargetPanel/Close");
        if (IsInRound) return Tap("ConfirmPanel/Confirm") || Tap("UI_WheelSeal/Throw");
        return Tap("UIPlatformBonus/Claim") || Tap("UIServerMigration/Confirm") || Tap("UIGainHeadFrame/Confirm") || Tap("SubmitEmailSuccPanel/Ok");
    }

    private void TapThrough(string[] paths)
    {
        Tap("UI_Main/Menu");
        foreach (string path in paths)
        {
            Do("frames 30");
            Tap(path);
        }
    }
}
