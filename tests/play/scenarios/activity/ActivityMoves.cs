using Tidewarden.Client;

namespace Tidewarden.Play;

internal sealed class ActivityMoves : RandomMoves
{
    private static readonly string[] Prizes = ["diamond 2", "money 700 tili 1", "money 1 money 2 money 3 diamond 1 tili 2 money 900"];

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (2, GoIntoPanel),
        (1, InGame(Reward)),
    ];

    // Banners that go while the player is at them.
    public override void Prepare()
    {
        foreach (string id in (string[])[ActivityName.BonusCode, ActivityName.GroupBanner])
        {
            if (Chance.Value < 0.5f) Do($"server activity start {id} {Chance.Range(10, 120)}s");
        }
    }

    // Not every time: another window may cover this one, and must then be closed first.
    public override bool Leave() => Chance.Value < 0.7f && Tap("UI_ActivityReward/Claim");

    private void GoIntoPanel()
    {
        if (!Tap("UIActionActivity/Scroll/Container")) Tap("TopRight/activity/Content");
    }

    // Features open this window in answer to a press, so never over another reward or during a spin.
    private void Reward()
    {
        if (Web.InFlight == 0 && GameStateMgr.Instance.ContentEnabled.Value && !RewardMgr.Instance.IsDisplayingReward)
            Do($"activity-reward {Chance.Pick(Prizes)}");
    }
}
