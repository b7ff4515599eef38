namespace Tidewarden.Client;

/// <summary>The small pictures that stand beside a player's name.</summary>
public sealed class NickImgAsset : Component
{
    [Bound] private Sprite _vipIconSprite = null!;
    [Bound] private Sprite _maleIconSprite = null!;
    [Bound] private Sprite _femaleIconSprite = null!;
    [Bound] private Sprite[] _bgTag = [];
    [Bound] private SpriteCache _spriteCache = null!;

    public Sprite VipIconSprite => _vipIconSprite;

    public Sprite GetSexIcon(int sex) => sex == 0 ? _maleIconSprite : _femaleIconSprite;

    /// <summary>The ground of a union member's title, by member type less one; the last for any other.</summary>
    public Sprite? GetBGTag(int index) => _bgTag.ElementAtOrDefault(index) ?? _bgTag.LastOrDefault();

    public Sprite? GetHeadResource(string spriteKey) => _spriteCache.Get(spriteKey);
}
