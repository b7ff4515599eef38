namespace Tidewarden.Client;

/// <summary>A picture out of the language's own archive. Without one there, the image stays as it is.</summary>
public sealed class LocalizationSprite : VariantSprite
{
    private (string Name, bool SetNativeSize)? _asked;

    public override void SetSprite(string name, bool setNativeSize)
    {
        if (_asked is null) I18NManager.Instance.OnInitializeComplete += FollowLanguage;
        _asked = (name, setNativeSize);
        UnloadSprite();
        Show(LoadI18NSprite(name), setNativeSize);
    }

    protected override string GetSpritePath() => GameAssets.LocalizationPath;

    protected override string GetSubCategory() => I18NGameResType.LocalizedSprite;

    protected override void OnDestroy()
    {
        I18NManager.Instance.OnInitializeComplete -= FollowLanguage;
        base.OnDestroy();
    }

    // While a skin shows its own title, this component is switched off.
    private void FollowLanguage(bool success)
    {
        if (success && Enabled && _asked is { } asked) SetSprite(asked.Name, asked.SetNativeSize);
    }
}
