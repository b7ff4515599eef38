using Tidewarden.Client;

namespace Tidewarden.Play;

internal sealed class AttackMoves : RandomMoves
{
    /// <summary>The last is a target that is no longer offered: the player has thought it over for too long.</summary>
    public override IEnumerable<string> ErrorsOfFaults =>
        ["Request failed.", "Error Callback on Steal.", $"ErrorCode:{(int)pb.ZALT_ERR.EUserWeaponAttackTypeFriend}"];

    public override IEnumerable<Errand> Errands =>
    [
        new("wanted-poster", ["set tongjiling 3", "befriend 4"],
        [
            "server rival attack", "server rival raid", "home", "open UIBadMan", "WeekList/Wanted", "?UI_BadmanTips/Confirm",
            "UI_Wanted_Use/LargeBtn", "key escape", "minimise 90000", "home", "open UIBadMan", "WeekList/CheckOut", "UI_BadmanResult/Confirm",
        ]),
    ];

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (2, () => Tap(AttackSteps.Marks)),
        (1, () => Tap("AttackTargetPanel/Off")),
        (1, () => Tap("AttackTargetPanel/AttackButton")),
        (1, InGame(() => Do($"server next-target {Chance.Pick(["damage", "destroy", "shield", "mini"])}"))),
        (1, InGame(OpenRevengeWindow)),
    ];

    public override void Prepare()
    {
        if (Chance.Value < 0.5f) Do("server set tongjiling 2");
        if (Chance.Value < 0.5f) Do("server set miniShield 2");
        if (Chance.Value < 0.2f) Do($"server round {Chance.Pick(["fire", "steal"])} {Chance.Pick([1, 3])}");
    }

    public override string Unrest() => AttackSteps.IsInRound ? "a round is under way" : "";

    public override bool Leave()
    {
        if (!AttackSteps.IsInRound || PopupMgr.Instance.PopupActive) return false;
        if (GuideMgr.Instance.IsGuideing) return false; // its finger decides
        if (NodeSearch.Find("SocialSheet") is not null) return false;
        if (AttackTargetPanel.Instance is { SliderPanelVisible: true })
            return Tap("AttackTargetPanel/AttackButton[0]") | Tap("AttackTargetPanel/Close");
        return Tap(AttackSteps.Marks) || Tap("ConfirmPanel/Confirm") || NodeSearch.Find("NoBuilding") is null || Tap("TabButton_0/Off");
    }

    private void OpenRevengeWindow()
    {
        if (NavigationMgr.Instance.IsOnWheelPage && WheelSteps.Holders() == "") Do("open UIBadMan");
    }
}
