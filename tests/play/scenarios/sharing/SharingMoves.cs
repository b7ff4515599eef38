using Tidewarden.Client;

namespace Tidewarden.Play;

internal sealed class SharingMoves : RandomMoves
{
    private static readonly string[] Events = [ActivityName.BingoInvite, ActivityName.Recruitment, ActivityName.CallBack, ActivityName.Invite];
    private static readonly JumpType[] Ways = [JumpType.BingoInvite, JumpType.Recruitment, JumpType.CallBack];

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (1, () => Tap("SocialSheet/Send")), (1, InGame(() => Do("server social-fail"))), (1, InGame(() => Do("open-invite"))),
        (2, InGame(() => Jump(Chance.Pick(Ways)))), (1, () => Tap("Board/PrizeItem")),
        (1, InGame(() => Do($"server {Chance.Pick(["somebody-joins", "somebody-returns", "somebody-leaves", "recruit", "recruit-escapes"])}"))),
    ];

    public override void Prepare()
    {
        if (Chance.Value < 0.6f) return;
        foreach (string id in Events) Do($"server activity start {id} {Chance.Range(1, 20)}m");
    }

    public override bool Leave() => Tap("SocialSheet/Cancel");
}
