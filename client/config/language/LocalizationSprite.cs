namespace Tidewarden.Client;

/// <summary>A picture out of the language's own archive. Without one there, the image stays as the template made it.</summary>
public sealed class LocalizationSprite : VariantSprite
{
    public override void SetSprite(string name, bool setNativeSize)
    {
        UnloadSprite();
        Show(LoadI18NSprite(name), setNativeSize);
    }

    protected override string GetSpritePath() => GameAssets.LocalizationPath;

    protected override string GetSubCategory() => I18NGameResType.LocalizedSprite;
}
