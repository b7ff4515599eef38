namespace Tidewarden.Client;

/// <summary>Names the images of a window or widget that a skin may replace.</summary>
public sealed class SkinUI : Component
{
    [Bound] public string skinKey = "";

    [Bound] private SkinnedImage[] _skinnedImgs = [];

    /// <summary>Images that show a whole texture.</summary>
    [Bound] private Image?[] _skinnedRawImages = [];

    /// <summary>What the skin lacks stays as it is, and everything while the skin has not arrived.</summary>
    public void SetupSkin()
    {
        if (skinKey == "" || SkinUIMgr.Instance is not { } skins) return;
        foreach (SkinnedImage entry in _skinnedImgs)
        {
            if (entry.skinnedImage is not { Sprite: { } usual } image || skins.GetSprite(skinKey, usual.Name) is not { } sprite) continue;
            image.Sprite = sprite;
            if (entry.needSetNativeSize) image.SetNativeSize();
        }

        foreach (Image? image in _skinnedRawImages)
        {
            if (image?.Sprite is { } usual && skins.LoadResourceFromAB<Texture>(skinKey, usual.Texture.Name) is { } texture)
                image.Sprite = new Sprite(texture);
        }
    }

    private sealed class SkinnedImage
    {
        [Bound] public Image? skinnedImage = null;
        [Bound] public bool needSetNativeSize = false;
    }
}
