using Tidewarden.Client;

namespace Tidewarden.Play;

/// <summary>The picture puzzle, the fruit orders, and what friends give and swap in them.</summary>
internal sealed class EventMoves : RandomMoves
{
    private static readonly (string Id, string Prop)[] Events = [(ActivityName.Pic, "piece"), (ActivityName.IndentMission, "fruit")];

    private static readonly string[] Buttons =
    [
        "Tray/Left", "Row/Universal", "UI_Puzzle/Trade", "UI_Puzzle/Close", "UITradeFriendList/0/Swap", "UITradeFriendList/1/Send",
        "SelfProp/Choose", "FriendProp/Choose", "UIDonatePanel/Choose", "Props/ChooseItem", "LargeBtn", "LeftBtn", "RightBtn",
        "Batch/Tap", "Slips/Slip", "UIIndentMission/Messages", "UIIndentMission/Trade", "UIIndentMissionMsg/CheckButton", "Waiting/Skip",
    ];

    private static readonly string[] News = ["friend-answers yes next", "friend-answers no next", "fruit-wait", "swaps-lapse"];

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (2, () => Tap(Chance.Pick(Buttons))),
        (1, () => Tap($"Row/{Chance.Range(1, 9)}")),
        (1, () => Tap($"Slots/{Chance.Range(0, 8)}/Tap")),
        (1, InGame(Find)),
        (1, InGame(Hear)),
    ];

    public override void Prepare()
    {
        foreach ((string id, _) in Events)
            if (Chance.Value < 0.5f) Do($"server activity start {id} {Chance.Range(1, 60)}m");
    }

    public override void Check()
    {
        foreach ((string id, string prop) in Events)
        {
            // The server forgets the counts at the end, and the panel's next opening may have something to catch up on.
            bool isOn = ActivityCenterMgr.Instance.IsActivityShow(id) && ActivityCenterMgr.Instance.GetActDataByID(id).LeftSecond > 60;
            if (!isOn || TradeModule.Of(prop) is not { KindCount: > 0 }) continue;
            Do("expect-online");
            if (prop != "piece" || UIPuzzle.Data is { NeedFreshData: false }) Do("expect-stock " + prop);
        }
    }

    private void Find()
    {
        string prop = Chance.Value < 0.5f ? $"piece-{Chance.Range(1, 9)}" : $"fruit-{Chance.Range(1, 6)}";
        Do($"server push-reward {prop} {Chance.Range(1, 3)}");
    }

    private void Hear() => Do("server " + Chance.Pick(News));
}
