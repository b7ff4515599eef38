namespace Tidewarden.Client;

/// <summary>Sets the text beside it in one of the language's ornamental fonts, if the language has that one.</summary>
public sealed class LocalizationFont : Component
{
    [Bound] private string _fontName = "";

    public void ResetFontByI18N()
    {
        I18NManager.Instance.OnInitializeComplete -= ResetFont;
        I18NManager.Instance.OnInitializeComplete += ResetFont;
        if (I18NManager.Instance.IsInitedSuccess) ResetFont(true);
    }

    public void ResetFont(bool initSucc)
    {
        if (_fontName != "" && I18NManager.Instance.QueryLocalizedFont(_fontName) is { } font)
            Node.Get<Text>()?.Font = font;
    }

    protected override void Start() => ResetFontByI18N();

    protected override void OnDestroy() => I18NManager.Instance.OnInitializeComplete -= ResetFont;
}
