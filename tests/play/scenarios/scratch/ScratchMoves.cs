using Tidewarden.Client;

namespace Tidewarden.Play;

/// <summary>The scratch cards, and the jackpot that is one.</summary>
internal sealed class ScratchMoves : RandomMoves
{
    private static readonly string[] Buttons =
        ["UIScratchCard/Close", "Purchase/Buy", "UIScratchCard/Multiple", "UIScratchBuyMutiple/Buy", "UIScratchBuyMutiple/Close",
        "UIScratchLeave/LeftBtn", "UIScratchLeave/RightBtn"];

    /// <summary>The booth has closed under the open window.</summary>
    public override IEnumerable<string> ErrorsOfFaults => [$"ErrorCode:{(int)pb.ZALT_ERR.EScratchCardActionCheck}"];

    public override IEnumerable<Errand> Errands =>
    [
        new("scratch-card", ["activity start scratchCard 5d", "set scratchCard 9", "next-card icons"],
        [
            "jump ScratchCard", "Fields/Field", "swipe 110 555 420 0 1", "wait 1", "swipe 530 379 -420 0 1", "wait 3", "?BtnConfirm",
            "?UIScratchBuyMutiple/Buy", "?UIScratchCard/Multiple", "key escape", "?UIScratchLeave/RightBtn",
        ]),
    ];

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (2, () => Tap(Chance.Pick(Buttons))),
        (3, Scratch),
        (1, InGame(() =>
        {
            if (ActivityCenterMgr.Instance.IsActivityShow(ActivityName.ScratchCard)) Jump(JumpType.ScratchCard);
        })),
    ];

    public override void Prepare()
    {
        if (Chance.Value < 0.5f) return;
        Do($"server activity start scratchCard {Chance.Range(1, 60)}m");
        Do($"server set scratchCard {Chance.Range(0, 5)}");
        if (Chance.Value < 0.3f) Do("server jackpot scratchCard 1");
    }

    /// <summary>Only scratching ends the jackpot's card.</summary>
    public override bool Leave() => Tap("UIScratchLeave/RightBtn") || NodeSearch.Find("UIScratchCardWheel/Fields") is not null && Tap(Covered());

    private static IEnumerable<Node> Covered() =>
        NodeSearch.Matches("Fields/Field").Where(field => field.Get<ScratchItem>() is { CanScratch: true });

    private void Scratch() => Tap(Covered());
}
