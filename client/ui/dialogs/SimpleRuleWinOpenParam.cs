namespace Tidewarden.Client;

public enum RuleOpenType
{
    /// <summary>A flat numbered list.</summary>
    SingleIndex,

    /// <summary>Numbered titles, each with its lines.</summary>
    TitleIndex,
}

/// <summary>What a rule window shows. Texts that are not given are read under the prefix.</summary>
public sealed class SimpleRuleWinOpenParam(
    RuleOpenType openType, string? languageKey = null, string[]? detailContents = null, string[]? ruleTitles = null, string[][]? doubleConts = null)
{
    public RuleOpenType type = openType;
    public string? languageKeyPrefix = languageKey;
    public string[]? contents = detailContents;
    public string[]? titles = ruleTitles;
    public string[][]? doubleContents = doubleConts;
}
