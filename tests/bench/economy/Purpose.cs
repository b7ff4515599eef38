using Tidewarden.Client;

namespace Tidewarden.Bench;

/// <summary>What a player comes to do on purpose, where curiosity does not lead to a prize: it takes friends, a code, or a full set.</summary>
/// <param name="Way">The nodes to press on the way in. A name without a slash is a banner of the activity panel.</param>
/// <param name="Wishes">What to press there, the most wanted first. It is asked anew before each press.</param>
internal sealed record Purpose(string Name, Func<bool> IsDue, string[] Way, Func<IEnumerable<Wish>> Wishes)
{
    /// <summary>The name that the player types, for the account and in the toy bank.</summary>
    private const string Account = "Wren";

    private const int FriendsWhoPay = 7;

    /// <summary>Gift codes from the community's page.</summary>
    private static readonly string[] Codes = ["fairwinds", "earlybird", "longdays"];

    /// <summary>It starts on the hour, and can be entered some minutes before.</summary>
    public static readonly Purpose Race = Of(
        "race", () => UnionWarApplyInfoMgr.Instance is { RemainTime: > 0 } race && race.CanEnterCompetition(), ["Buttons/NavUnion"],
        new("UIConfirmOption/RightBtn"), new("RacePage/Enter", 2), new("Tabs/Race", 2));

    /// <summary>In the order of a sitting.</summary>
    public static readonly Purpose[] All =
    [
        Of("account", () => Global.IsGuest, [ActivityName.BindAccount],
            new("Container/FacebookButton"), new("AccountDialog/NameField", Text: Account), new("AccountDialog/Continue")),
        .. Codes.Select(code => Of(code, () => true, [ActivityName.BonusCode],
            new("BonusExchangePanel/Input", Text: code), new("BonusExchangePanel/Exchange")) with { Times = 1 }),
        Of("invitations", HasFriends, ["mission/Icon"],
            new("UITaskCenter/Get", 5), new("UITaskCenter/Dialogue/Button"), new("UITaskCenter/Share/Button")),
        Of("recalls", HasFriends, ["mission/Icon", "Group/Recall"],
            new("ContentRecall/Scroll/Button", 5), new("ContentRecall/Rewards/1/Box"), new("ContentRecall/Rewards/2/Box"),
            new("ContentRecall/Rewards/3/Box"), new("ContentRecall/Recall")),
        Of("bingo", () => HasFriends() && IsOn(ActivityName.BingoInvite), [ActivityName.BingoInvite],
            new("UI_BingoInviteGuidePanel/InviteBtn"), new("Board/PrizeItem/Active", 5), new("UI_BingoInviteMainPanel/Invite")),
        Of("recruits", () => HasFriends() && IsOn(ActivityName.Recruitment), [ActivityName.Recruitment],
            new("UISmallWin/RightBtn", 4), new("UIRecruitment/Invite")),
        Of("toy bank", () => HasFriends() && IsOn(ActivityName.EarningOnline), ["earningOnline/Icon"],
        [
            new("Name/Input", Text: Account), new("Account/Input", Text: "SHELL-424242"), new("Container/Next"),
            new("UI_EarningOnlineWithdrawCashConfirm/Send"), new("UI_EarningOnlineWithdrawPhone/Get"), new("UI_EarningOnlineShare/Share"),
            new("UI_EarningOnline/ChannelItem/Go"),
            .. Enumerable.Range(1, FriendsWhoPay).Select(friend => new Wish($"UIEarningOnlineInvite/Cards/{friend}")),
            new("UIEarningOnlineInvite/Dialogue/Button"), new("UIEarningOnlineInvite/Share/Button"), new("UIEarningOnlineInvite/Leave"),
            new("Desk/Exchange"),
        ]),
        Of("sea monster", () => IsOn(ActivityName.Dungeon), [ActivityName.Dungeon],
            new("UI_DungeonRewardGet/Claim", 3), new("UIDungeonRewardList/Claim", 3), new("UI_DungeonInvite/Invite", 5),
            new("UI_DungeonBattle/Invite"), new("Rules/Rewards"), new("Bottom/Summon"), new("UISmallWin/LargeBtn")),
        Of("fruit orders", () => IsOn(ActivityName.IndentMission), [ActivityName.IndentMission],
            [new("UIIndentMissionReward/Claim", 9), new("Batch/Tap", 2),
            .. Enumerable.Range(0, 5).Select(order => new Wish($"Slips/Slip[{order}]"))]),
        new("puzzle", () => IsOn(ActivityName.Pic), [ActivityName.Pic], PuzzleWishes),
        new("skin", () => AffordableSkins().Any(), ["Skins/Touch"], () =>
            AffordableSkins().Take(1).SelectMany(skin => new Wish[] { new($"SkinItems/{skin}"), new("SkinItems/Selected") })),
    ];

    /// <summary>How often the player does this at most, over all sittings.</summary>
    public int Times { get; private init; } = int.MaxValue;

    private static bool HasFriends() => !Global.IsGuest;

    private static bool IsOn(string activity) => ActivityCenterMgr.Instance.IsActivityShow(activity);

    private static Purpose Of(string name, Func<bool> isDue, string[] way, params Wish[] wishes) => new(name, isDue, way, () => wishes);

    private static IEnumerable<int> AffordableSkins() => !FucUnlockMgr.Instance.IsActOpen("skin") ? [] :
        SkinSystemMgr.Instance.GetSkinDataListByType(PropertyNames.WheelSkin, needSort: false).Index()
            .Where(skin => skin.Item is { Status: SkinStatus.UnOwn } && skin.Item.Price <= Global.userData.SkinStamp.Value)
            .Select(skin => skin.Index);

    /// <summary>Lays out what there is, fills the last gaps with crystals, takes the prize, and swaps spare pieces for lacking ones.</summary>
    private static IEnumerable<Wish> PuzzleWishes()
    {
        if (UIPuzzle.Data is not { IsDataBack: true } puzzle) return [];
        int[] gaps = [.. Enumerable.Range(1, PuzzleData.PuzzleSize).Where(piece => !puzzle.isOnFrame[piece - 1])];
        int[] lacking = [.. gaps.Where(piece => puzzle.GetPuzzleNum(piece) < 1)];
        int crystals = Global.userData.PowPic.ValueInt - puzzle.specialPuzzleOnFrame.Count;
        int spare = Enumerable.Range(1, PuzzleData.PuzzleSize).FirstOrDefault(piece => puzzle.isOnFrame[piece - 1] && puzzle.GetPuzzleNum(piece) > 0);
        return
        [
            new("UI_PuzzleRewardDetail/Claim"),
            .. puzzle.IsComplete ? [new Wish("Gift/Tap", 9)] : Array.Empty<Wish>(),
            .. gaps.Except(lacking).Select(piece => new Wish($"Row/{piece}")),
            .. lacking.Length > 0 && lacking.Length <= crystals
                ? lacking.SelectMany(piece => new Wish[] { new($"UponMask/{piece}"), new("Row/Universal", lacking.Length) }) : [],
            new("Tray/Left", 8), new("Tray/Right", 8),
            .. lacking.Length > 0 && spare > 0 ? SwapWishes(spare, lacking[0]) : [],
        ];
    }

    private static Wish[] SwapWishes(int own, int wanted) =>
    [
        new("UITradePanel/SelfProp/Choose"), new("UITradePanel/FriendProp/Choose"), new($"Props/ChooseItem[{own - 1}]"),
        new($"Props/ChooseItem[{wanted - 1}]"), new("UITradePanel/LargeBtn"), new("UITradeFriendList/0/Swap"), new("UI_Puzzle/Trade"),
    ];
}

/// <param name="Most">The most times that it is pressed in one visit.</param>
/// <param name="Text">What is typed then.</param>
internal sealed record Wish(string Path, int Most = 1, string Text = "");
