using Tidewarden.Client;

namespace Tidewarden.Play;

/// <summary>The season pass, the wheel challenge, the wheel's skins and the gem maker.</summary>
internal sealed class SeasonMoves : RandomMoves
{
    private static readonly string[] Entrances = ["passMedal/Icon", "wheelEvent/Icon", "Skins/Touch", "WheelEventBar/Touch"];

    private static readonly string[] Buttons =
    [
        "Free", "Paid", "Bottom/Action/Button", "Bottom/ClaimAll", "Count/Add", "UIPassBuyBoost/Buy", "UIPassBuyPass/Buy", "Selected", "Owned",
        "Container/Make", "Concent/Button",
    ];

    private bool _hasPass, _hasChallenge;

    public override IEnumerable<Errand> Errands =>
    [
        new("gem-maker", ["activity start diamondMaker 5d"],
        [
            "jump DiamondMaker", "Container/Rule", "key escape", "Container/Make", "wait 6", "BtnConfirm", "Container/Make", "wait 6", "?BtnConfirm",
            "Container/Make", "?UIConfirmOption/RightBtn",
        ]),
        new("season-pass", ["activity start passMedal 9d", "medals level 30"],
        [
            "passMedal/Icon", "?1/Free", "Top/Bar", "key escape", "Bottom/Action/Button", "?UIPassBuyPass/Buy", "?Sheet/Yes", "wait 3",
            "?Bottom/Action/Button", "?Count/Add", "?UIPassBuyBoost/Buy", "?Sheet/Yes", "?Bottom/ClaimAll",
        ]),
        new("wheel-skins", ["set skinStamp 400"],
        [
            "Skins/Touch", "?UICompensationsSkin/Claim", "wait 3", "SkinItems/1", "?Selected", "?View/Close", "?SkinItems/2", "?Selected",
            "?View/Close", "View/BottomContainer/Back",
        ]),
        new("wheel-challenge", ["activity start wheelEvent 2d", "wheel-event kind 5", "wheel-event points 33", "activity start subscribe 5d"],
            ["jump WheelEventDetails", "home", "server next-spin destiny", "WheelButton", "wait 6", "?Concent/Button", "?Concent/Button"]),
    ];

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (2, () => Tap(Chance.Pick(Entrances))),
        (2, () => Tap(Chance.Pick(Buttons))),
        (1, () => Tap($"SkinItems/{Chance.Range(0, 8)}")),
        (1, InGame(() => DoIfPossible($"server next-spin {Chance.Pick(["destiny", "help", "fire"])}"))),
        (1, InGame(Grow)),
    ];

    public override void Prepare()
    {
        _hasPass = Begin(ActivityName.Pass);
        if (_hasPass && Chance.Value < 0.5f) Do("server pass");
        _hasChallenge = Begin(ActivityName.WheelEvent);
        if (_hasChallenge && Chance.Value < 0.5f) Do($"server wheel-event kind {Chance.Pick([4, 5, 6, 8])}");
        Begin(ActivityName.WheelLimitedTime);
        Begin(ActivityName.DiamondMaker);
        if (Chance.Value < 0.5f) Do($"server set skinStamp {Chance.Pick([10, 70, 400])}");
        if (Chance.Value < 0.3f) Do("server button-skins 2");
    }

    // These windows close only by their own buttons.
    public override bool Leave() => UIManager.Instance.CurrentWinId switch
    {
        WinID.UIWheelEventRewardPresentation => Tap("Concent/Button"),
        WinID.UIVipWheelEventReward => Tap("UIVipWheelEventReward/Get"),
        WinID.UICompensationsSkin => Tap("UICompensationsSkin/Claim"),
        WinID.UIWheelSkinSelector => Tap("UIWheelSkinSelector/Back"),
        _ => false,
    };

    public override void Check()
    {
        if (!ActivityCenterMgr.Instance.IsActivityShow(ActivityName.Pass)
            || ActivityCenterMgr.Instance.GetActDataByID(ActivityName.Pass).LeftSecond < 60)
            return;
        Do("expect-online");
        Do("expect-medals");
    }

    private bool Begin(string id)
    {
        if (Chance.Value < 0.5f) return false;
        Do($"server activity start {id} {Chance.Range(1, 60)}m");
        return true;
    }

    /// <summary>Another feature gives medals.</summary>
    private void Grow()
    {
        if (_hasPass) Do($"reward passMedal {Chance.Range(10, 300)}");
    }
}
