namespace Tidewarden.Client;

/// <summary>A card on its way out of a box.</summary>
public sealed class UIGuardCardRewardItem : Component
{
    private static readonly Vector3 Place = new(0, -300, 0);

    [Bound] private GuardCardCardItem _cardItem = null!;

    public GuardCardCardItem CardItem => _cardItem;

    protected override void OnEnable()
    {
        Node.LocalPosition = Place;
        _cardItem.Node.LocalRotation = Quaternion.Identity;
    }
}
