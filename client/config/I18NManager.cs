namespace Tidewarden.Client;

/// <summary>Every localised resource by key.</summary>
public sealed class I18NManager : PlainSingleton<I18NManager>
{
    public string? QueryCdnImageUrl(string key) => null;
}
