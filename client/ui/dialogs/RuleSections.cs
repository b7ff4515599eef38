namespace Tidewarden.Client;

/// <summary>A feature's rules in a window of its own: numbered sections, into which the window may put pictures and rewards.</summary>
public static class RuleSections
{
    /// <param name="key">The prefix of the texts, as for <see cref="UISimpleRuleWin"/>.</param>
    public static UIRuleTitlesItem[] Fill(Node content, Template section, string key) =>
        Fill(content, section, UISimpleRuleWin.GetDoubleContsByLggKey(key, out string[] titles) ?? [], titles);

    public static UIRuleTitlesItem[] Fill(Node content, Template section, string[][] lines, string[] titles)
    {
        var sections = new UIRuleTitlesItem[lines.Length];
        for (int i = 0; i < lines.Length; i++)
        {
            sections[i] = section.Instantiate<UIRuleTitlesItem>(content);
            sections[i].InitTitle(i + 1, titles[i]);
            foreach (string line in lines[i]) sections[i].AddContent(line);
        }

        return sections;
    }
}
