using System.Text.RegularExpressions;
using pb;

namespace Tidewarden.Client;

/// <summary>The record that says, for each version of the client, where the resource list of each language is.</summary>
internal static class I18NVersionRecord
{
    private static readonly TimeSpan PatternTimeLimit = TimeSpan.FromMilliseconds(100);

    public static I18NVersionLocalConfigAry? ConvertJsonToI18NVersionLocalConfig(IEnumerable<JsonNode?>? entries)
    {
        if (entries is null) return null;
        var record = new I18NVersionLocalConfigAry();
        foreach (JsonNode? entry in entries)
        {
            if (entry is not JsonObject)
            {
                Debug.LogError("[I18NManager] skipped an entry of the version config that is no object");
                continue;
            }
            IEnumerable<I18NLocalConfig> languages = entry.GetArray("ary").Select(LanguageOf);
            record.Ary.Add(new I18NVersionLocalConfig { Version = entry.GetString("version"), Ary = { languages } });
        }
        return record;
    }

    /// <summary>The first entry that serves a client of this version.</summary>
    public static I18NVersionLocalConfig? GetCurrentVersionLocalConfig(I18NVersionLocalConfigAry? record, string fullVersion) =>
        record?.Ary.FirstOrDefault(entry => Serves(entry.Version, fullVersion));

    public static I18NLocalConfig? GetLocalConfigByLanguage(I18NVersionLocalConfig entry, string language)
    {
        foreach (I18NLocalConfig candidate in entry.Ary)
        {
            if (candidate.Name == "") Debug.LogError("[I18NManager] skipped a language without a name");
            else if (candidate.Name == language) return candidate;
        }
        return null;
    }

    [WarmUp]
    private static void WarmUp()
    {
        JsonNode entries = JsonUtils.ParseJson("""[{"version": "RegEx|1", "ary": [{"name": "Any"}]}]""")!;
        GetLocalConfigByLanguage(GetCurrentVersionLocalConfig(ConvertJsonToI18NVersionLocalConfig(entries.AsArray()), "1")!, "Any");
    }

    private static I18NLocalConfig LanguageOf(JsonNode? json) =>
        new() { Name = json.GetString("name"), RetrieverType = json.GetString("retrieverType"), ResourcePath = json.GetString("resourcePath") };

    private static bool Serves(string version, string fullVersion)
    {
        if (fullVersion.StartsWith(version, StringComparison.Ordinal)) return true;
        if (!version.StartsWith(I18NConstDefine.VersionRegexPrefix, StringComparison.Ordinal)) return false;
        try
        {
            string pattern = version[I18NConstDefine.VersionRegexPrefix.Length..];
            ArgumentException.ThrowIfNullOrEmpty(pattern);
            return Regex.IsMatch(fullVersion, pattern, RegexOptions.CultureInvariant, PatternTimeLimit);
        }
        catch (Exception error) when (error is ArgumentException or RegexMatchTimeoutException)
        {
            Debug.LogError($"[I18NManager] skipped the version pattern {version}: {error.Message}");
            return false;
        }
    }
}
