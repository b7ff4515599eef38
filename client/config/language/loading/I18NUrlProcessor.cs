namespace Tidewarden.Client;

public static class I18NUrlProcessor
{
    public const string PlaceHolder_Platform = "{Platform}";

    /// <summary>Lets the same published files serve on any host and port.</summary>
    public const string PlaceHolder_CdnUrl = "{CdnUrl}";

    public static string ReplaceWildcard(string raw) =>
        raw.Replace(PlaceHolder_Platform, Utils.GetPlatformFolder()).Replace(PlaceHolder_CdnUrl, Global.CdnUrl);
}
