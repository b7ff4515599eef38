namespace Tidewarden.Client;

/// <summary>A title picture that comes from the skin if that has one, and else from the <see cref="LocalizationSprite"/> beside it.</summary>
public sealed class SkinUILocalizationImg : Component
{
    [Bound] public string skinKey = "";

    public void SetSkinTitle()
    {
        if (Node.Get<LocalizationSprite>() is not { image: { } image } localised) return;
        Sprite? skinned = SkinUIMgr.Instance?.GetSprite(skinKey, localised.spriteName);
        localised.Enabled = skinned is null;
        if (skinned is null) return;
        image.Sprite = skinned;
        image.SetNativeSize();
    }

    protected override void Start() => SetSkinTitle();
}
