namespace Tidewarden.Client;

/// <summary>What the player has of the currency that a revive costs.</summary>
public sealed class UISamshEggsReviveAssets : Component
{
    [Bound] private Image _icon = null!;
    [Bound] private UIResourceBar _resourceBar = null!;

    /// <summary>The icons of diamonds, energy and coins, in the order of <see cref="SmashEggsReviveType"/>.</summary>
    [Bound] private List<Sprite> _spriteAssets = [];

    protected override void OnEnable()
    {
        int type = SmashEggsMgr.Instance.GetSmashEggsData().ReviveType;
        if (_spriteAssets.ElementAtOrDefault(Math.Max(0, type)) is { } icon) _icon.Sprite = icon;
        switch ((SmashEggsReviveType)type)
        {
            case SmashEggsReviveType.ReviveByAd or SmashEggsReviveType.ReviveByDiamond:
                _resourceBar.SetResource(PropertyNames.Diamond, 10);
                break;
            case SmashEggsReviveType.ReviveByTili:
                _resourceBar.SetResource(PropertyNames.Energy, 10);
                break;
            case SmashEggsReviveType.ReviveByMoney:
                _resourceBar.SetResource(PropertyNames.Money, 100);
                break;
        }
    }
}
