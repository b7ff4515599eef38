namespace Tidewarden.Client;

public static class I18NConstDefine
{
    public const string VersionRegexPrefix = "RegEx|";
    public const int HttpRetryTimes = 2;
    public const int HttpRetryTimesForNotLoginRequireType = 5;
    public const string RootConfKey = ConfigKeys.I18NRootConfig;
    public const string I18NConfParserType_Json = "json";
    public const string I18NConfParserType_Xml = "xml";
    public const string I18NRetrieverType_Http = "http";
    public const string I18NUnpackerType_StringTable = "stringtable";
    public const string I18NUnpackerType_AssetBundle = "assetbundle";
}

/// <summary>The names of the entries in a language's resource list.</summary>
public static class I18NGameResType
{
    public const string Language = "Language";
    public const string CdnImageUrl = "CdnImageUrl";
    public const string AssetBundleTable = "AssetBundleTable";
    public const string LocalizedSprite = "Sprite.Localized";
    public const string LocalizedSpine = "GameObject.Spine";
    public const string LocalizedArtFont = "Font.Localized";
    public const string LocalizedTTFFont = "Font.General";
}
