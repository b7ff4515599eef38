namespace Tidewarden.Play;

internal sealed class SharingMoves : RandomMoves
{
    public override IEnumerable<(int Weight, Action Move)> Moves =>
        [(1, () => Tap("SocialSheet/Send")), (1, InGame(() => Do("server social-fail"))), (1, InGame(() => Do("open-invite")))];

    public override bool Leave() => Tap("SocialSheet/Cancel");
}
