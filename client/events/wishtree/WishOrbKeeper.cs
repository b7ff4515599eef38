namespace Tidewarden.Client;

internal sealed class WishOrbKeeper : PropertyKeeper
{
    public override string[] Keys { get; } = [PropertyNames.WishBall];

    public override string Activity => ActivityName.WishTree;
}
