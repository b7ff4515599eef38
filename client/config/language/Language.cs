using System.Globalization;
using static Tidewarden.Client.TextEffect;

namespace Tidewarden.Client;

/// <summary>
/// Turns text keys into texts of the current language. As a component beside a <see cref="Text"/> it shows the text of its key,
/// in the language's font, and follows a change of language. What it is not told to change stays as the text's style has it.
/// </summary>
public sealed class Language : Component
{
    public const string MAIN_FONT_NAME = "MainFont";
    public const float MainFont_FontLineSpaceing = 1.2f;
    public const float MainFont_FontOutline = 1.3f;
    public const string PlatformWildcard = "[Platform.Abbreviation]";

    private const string SizeTag = "<size=";

    // Not listeners on the bus, which forgets everybody at a logout: some texts outlive that.
    private static readonly HashSet<Language> Living = [];
    private static Font? s_loadedFont;

    /// <summary>Empty leaves the text's own value.</summary>
    [Bound] public string key = "";

    /// <summary>Unless it is said, the text's style decides.</summary>
    [Bound] public bool? wrap;
    [Bound] public bool dontChangeOverFlow;
    [Bound] public ShadowEffectType shadowEffectType;
    [Bound] public Color shadowColor = Color.White;
    [Bound] public OutlineEffectType outlineEffectType;
    [Bound] public Color outlineColor = Color.White;
    [Bound] public GradientEffectType gradientEffectType;
    [Bound] public Color gradientColor0 = Color.White;
    [Bound] public Color gradientColor1 = Color.White;

    private Text? _text;
    private string? _shown;
    private (Font? Font, float LineHeight)? _ownFont;
    private bool _hasShadow, _hasOutline, _hasGradient;

    static Language() => World.Resetting += () => s_loadedFont = null;

    private Text? Text => _text ??= Node.Get<Text>();

    /// <summary>The empty text, and a warning, for a key that has none.</summary>
    public static string GetText(string key, bool replaceWildcard = true)
    {
        string? text = I18NManager.Instance.QueryLanguageText(key);
        if (string.IsNullOrEmpty(text)) LanguageController.s_languageDict.TryGetValue(key, out text);
        if (!string.IsNullOrEmpty(text)) return replaceWildcard ? ReplaceWildcard(text) : text;
        if (Debug.enabled) Debug.LogWarning($"[Language] The key \"{key}\" doesn't exist or is empty.");
        return "";
    }

    /// <summary>The text with "{0}", "{1}" and so on filled in.</summary>
    public static string GetText(string key, params object?[] args) => StringUtils.Format(GetText(key), args);

    /// <summary>The texts of key + "0", key + "1" and so on, up to the first gap.</summary>
    public static string[] GetArray(string key)
    {
        if (I18NManager.Instance.QueryLanguageTextArray(key) is { } published) return published;
        List<string> texts = [];
        while (ContainsKey(key + texts.Count)) texts.Add(GetText(key + texts.Count));
        return [.. texts];
    }

    public static bool ContainsKey(string key) => LanguageController.s_languageDict.ContainsKey(key);

    /// <summary>Puts in the name of the platform with which the player has signed in.</summary>
    public static string ReplaceWildcard(string value)
    {
        if (!value.Contains(PlatformWildcard, StringComparison.Ordinal)) return value;
        string abbreviation = LoginType.GetAbbreviationKeyInLanguage(Global.loginType);
        return abbreviation == ""
            ? value
            : value.Replace(PlatformWildcard, GetText("Common.Platform.Abbreviation." + abbreviation, replaceWildcard: false));
    }

    /// <summary>Takes the language's main font now, or as soon as a language has loaded.</summary>
    public static void ReloadFont()
    {
        I18NManager.Instance.OnInitializeComplete -= OnI18NInitFinish;
        if (I18NManager.Instance.IsInitedSuccess) OnI18NInitFinish(true);
        else I18NManager.Instance.OnInitializeComplete += OnI18NInitFinish;
    }

    public static Vector2 GetShadowDistance(float fontSize) => new Vector2(-1, -1.5f) * Math.Clamp(fontSize / 32, 0.5f, 1.5f) * 1.1f;

    public static Vector2 GetOutlineDistance(float fontSize, float rate) => Vector2.One * Math.Clamp(fontSize / 30, 1, 2) * rate;

    public void RefreshUI()
    {
        SetFont();
        RefreshEffect();
        key = key.Trim();
        if (Text is not { } text) return;
        if (!dontChangeOverFlow && wrap is { } wraps && (wraps || key != ""))
        {
            text.Wrap = wraps;
            text.Overflow = TextOverflow.Spill;
        }

        if (key == "") return;

        _shown = GetText(key);
        int size = SizeIn(_shown);
        if (size > 0) text.Size = size;
        text.Value = _shown;
    }

    public void SetFont()
    {
        if (Text is not { } text || text.Font == s_loadedFont) return;
        if (s_loadedFont is not null)
        {
            _ownFont ??= (text.Font, text.LineHeight);
            text.Font = s_loadedFont;
            text.LineHeight *= MainFont_FontLineSpaceing;
        }
        else if (_ownFont is { } own)
        {
            (text.Font, text.LineHeight) = own;
            _ownFont = null;
        }
    }

    public void RefreshEffect()
    {
        SetGradientEffect(gradientEffectType, gradientColor0, gradientColor1);
        SetShadowEffect(shadowEffectType, shadowColor);
        SetOutlineEffect(outlineEffectType, outlineColor);
    }

    /// <summary>The colours count only for a custom gradient. A text keeps the first gradient that it is given.</summary>
    public void SetGradientEffect(GradientEffectType type, Color color0 = default, Color color1 = default)
    {
        gradientEffectType = type;
        if (type != GradientEffectType.None)
            SetGradient(type == GradientEffectType.Custom ? new(color0, color1) : GetGradientEffectColor(type));
    }

    /// <summary>The colour counts only for a custom shadow.</summary>
    public void SetShadowEffect(ShadowEffectType type, Color color = default)
    {
        shadowEffectType = type;
        if (type == ShadowEffectType.Custom) shadowColor = color;
        if (Text is not { } text || type == ShadowEffectType.None && !_hasShadow) return;
        _hasShadow = type != ShadowEffectType.None;
        if (_hasShadow && !text.Effects.Gradient) SetGradient(new(gradientColor0, gradientColor1));
        text.Effects = text.Effects with
        {
            Shadow = _hasShadow,
            ShadowColor = type == ShadowEffectType.Custom ? color : GetShadowEffectColor(type),
            ShadowDistance = GetShadowDistance(text.Size),
        };
    }

    /// <summary>The colour counts only for a custom outline.</summary>
    public void SetOutlineEffect(OutlineEffectType type, Color color = default)
    {
        outlineEffectType = type;
        if (type == OutlineEffectType.Custom) outlineColor = color;
        if (Text is not { } text || type == OutlineEffectType.None && !_hasOutline) return;
        _hasOutline = type != OutlineEffectType.None;
        if (_hasOutline && !text.Effects.Gradient) SetGradient(new(gradientColor0, gradientColor1));
        text.Effects = text.Effects with
        {
            Outline = _hasOutline,
            OutlineColor = type == OutlineEffectType.Custom ? color : GetOutlineEffectColor(type),
            OutlineWidth = GetOutlineDistance(text.Size, MainFont_FontOutline).X,
        };
    }

    /// <summary>Brings every text up to date. One that its window has meanwhile written over keeps those words.</summary>
    internal static void RefreshAll()
    {
        foreach (Language language in Living.ToArray())
        {
            if (language._shown is null || language.Text?.Value == language._shown) language.RefreshUI();
            else language.SetFont();
        }
    }

    protected override void Awake()
    {
        Living.Add(this);
        RefreshUI();
    }

    protected override void OnDestroy() => Living.Remove(this);

    private static void OnI18NInitFinish(bool success)
    {
        if (!success) return;
        I18NManager manager = I18NManager.Instance;
        manager.OnInitializeComplete -= OnI18NInitFinish;

        // A language that lists no font is one that the fonts of the kit can write.
        PreferOwnShapes();
        bool hasOwnFont = manager.Lists(I18NGameResType.LocalizedTTFFont);
        s_loadedFont = hasOwnFont ? manager.QueryGeneralFont(MAIN_FONT_NAME) : null;
        RefreshAll();
        if (hasOwnFont && s_loadedFont is null)
        {
            Debug.LogError("[Language] Load General Font Failed: FontName=" + MAIN_FONT_NAME);
        }
        else
        {
            EventCenter.Invoke(EventNames.FontReloaded);
        }
    }

    /// <summary>Many characters are in both Chinese fonts, and drawn differently. The language's own one is asked first.</summary>
    private static void PreferOwnShapes()
    {
        string other = LanguageController.CurrentLanguage == LanguageController.SupportedLanguages.ChineseTraditional
            ? "fonts/chinese"
            : "fonts/chinese-traditional";
        foreach (Font font in TextStyles.Current?.Fonts ?? [])
        {
            FallbackFont[] order = [.. font.Fallbacks.OrderBy(fallback => fallback.Name == other)];
            if (!order.SequenceEqual(font.Fallbacks)) font.Fallbacks = order;
        }
    }

    /// <summary>The size of a text that stands in one size tag as a whole; else 0.</summary>
    internal static int SizeIn(string text)
    {
        bool isInOneTag = text.StartsWith(SizeTag, StringComparison.Ordinal) && text.EndsWith("</size>", StringComparison.Ordinal);
        if (!isInOneTag) return 0;
        ReadOnlySpan<char> number = text.AsSpan(SizeTag.Length..text.IndexOf('>'));
        return int.TryParse(number, NumberStyles.None, CultureInfo.InvariantCulture, out int size) ? size : 0;
    }

    private void SetGradient(GradientEffectColor colors)
    {
        if (_hasGradient || Text is not { } text) return;
        _hasGradient = true;
        text.Effects = text.Effects with { Gradient = true, GradientTop = colors.Color0, GradientBottom = colors.Color1 };
    }
}
