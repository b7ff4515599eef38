namespace Tidewarden.Client;

/// <summary>A flying icon that takes one of its template's pictures by chance.</summary>
public sealed class RewardCollectPetExpItem : RewardCollectItem
{
    protected override void Start()
    {
        if (Node.GetBelow<SpriteAssets>() is { sprites.Length: > 0 } pictures)
            Node.GetBelow<SpriteRenderer>()?.Sprite = Chance.Show.Pick(pictures.sprites);
    }
}
