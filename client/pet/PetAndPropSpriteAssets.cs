namespace Tidewarden.Client;

/// <summary>The small icons of the pets, and of the items that have a part in a round.</summary>
public sealed class PetAndPropSpriteAssets : Component
{
    [Bound] public Sprite[] petIconSprites = [];
    [Bound] public Sprite[] propIconSprites = [];

    public static Sprite? GetSprite(ConfirmMsgType id) => Global.Assets.Set<PetAndPropSpriteAssets>() is not { } icons ? null
        : id >= ConfirmMsgType.wanted ? icons.propIconSprites.ElementAtOrDefault(id - ConfirmMsgType.wanted)
        : icons.petIconSprites.ElementAtOrDefault(id - ConfirmMsgType.goldFish);
}
