namespace Tidewarden.Client;

/// <summary>Numbered rules, with a picture below the lines of a section.</summary>
public sealed class UIGuardCardRule : UIWin
{
    [Bound] private Template _titleItemPrefab = null!;

    /// <summary>By the sections' numbers from 0.</summary>
    [Bound] private List<Node> _insertList = [];
    [Bound] private Node _contentTrans = null!;

    protected override void OnAwake() => CardRules.Fill("GuardCard.Rule", _titleItemPrefab, _contentTrans, (section, node) =>
        _insertList.ElementAtOrDefault(section)?.SetParent(node), picturesFirst: false);
}

/// <summary>Rules read from the texts, a numbered section each.</summary>
internal static class CardRules
{
    /// <param name="insert">Puts a picture into a section that has lines.</param>
    public static void Fill(string key, Template titleItem, Node content, Action<int, Node> insert, bool picturesFirst)
    {
        string[][] lines = UISimpleRuleWin.GetDoubleContsByLggKey(key, out string[] titles) ?? [];
        for (int i = 0; i < lines.Length; i++)
        {
            var section = titleItem.Instantiate<UIRuleTitlesItem>(content);
            section.InitTitle(i + 1, titles[i]);
            if (picturesFirst && lines[i].Length > 0) insert(i, section.Node);
            foreach (string line in lines[i]) section.AddContent(line);
            if (!picturesFirst && lines[i].Length > 0) insert(i, section.Node);
        }
    }
}
