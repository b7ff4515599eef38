using Tidewarden.Client;

namespace Tidewarden.Play;

/// <summary>The eggs on the beach.</summary>
internal sealed class EggMoves : RandomMoves
{
    private static readonly string[] Buttons =
    [
        "TopLeft/guess/Icon", "UI_SmashEggsGoPanel/Go", "UI_SmashEggsHammerCollectPanel/Collect", "UI_SmashEggsRevive/Revive",
        "UI_SmashEggsRevive/Cancel",
        "UI_SmashEggsExitConfirm/Exit", "UI_SmashEggsExitConfirm/Continue", "UI_SmashEggsFinalReward/Claim", "UI_SmashEggs/Exit",
    ];

    public override IEnumerable<Errand> Errands =>
    [
        new("egg-hammers", ["activity start guess 5d"], ["TopLeft/guess/Icon", "UI_SmashEggsHammerCollectPanel/Collect"]),
        new("eggs", ["activity start guess 5d", "hammers 50"],
        [
            "TopLeft/guess/Icon", "?UI_SmashEggsGoPanel/Go", "wait 2", "server next-egg 1", "EggItem/Button", "wait 3", "server next-egg clown",
            "EggItem/Button", "UI_SmashEggsRevive/Revive", "?AdConsentSheet/Sheet/Allow", "wait 20", "server next-egg 2", "?EggItem/Button",
            "?EggItem/Button", "?EggItem/Button", "wait 8", "UI_SmashEggs/Exit", "UI_SmashEggsExitConfirm/Exit",
        ]),
        new("largest-egg", ["activity start guess 5d", "egg-level 20"],
            ["TopLeft/guess/Icon", "wait 2", "server next-egg 4", "EggItem/Button", "UI_SmashEggsFinalReward/Claim", "server hammers 50"]),
    ];

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (2, () => Tap(Chance.Pick(Buttons))),
        (2, () => Tap($"Egg{Chance.Range(1, 5)}/EggItem/Button")),
        (1, InGame(() =>
        {
            if (ActivityCenterMgr.Instance.IsActivityShow(ActivityName.SmashEggs)
                && ActivityCenterMgr.Instance.GetActDataByID(ActivityName.SmashEggs).LeftSecond > 10)
                Do("server next-egg " + Chance.Pick<string>(["clown", "1", "3"]));
        })),
    ];

    public override void Prepare()
    {
        if (Chance.Value < 0.5f) Do($"server activity start guess {Chance.Range(1, 60)}m");
    }

    /// <summary>Back to the wheel, in whatever way the game offers.</summary>
    public override bool Leave() => Tap("UI_SmashEggsExitConfirm/Exit") || Tap("UI_SmashEggsRevive/Cancel")
        || Tap("UI_SmashEggsFinalReward/Claim") || Tap("UI_SmashEggs/Exit");
}
