namespace Tidewarden.Client;

/// <summary>Numbered rules, with a picture below the lines of a section.</summary>
public sealed class UIGuardCardRule : UIWin
{
    [Bound] private Template _titleItemPrefab = null!;

    /// <summary>By the sections' numbers from 0.</summary>
    [Bound] private List<Node> _insertList = [];
    [Bound] private Node _contentTrans = null!;

    protected override void OnAwake()
    {
        UIRuleTitlesItem[] sections = RuleSections.Fill(_contentTrans, _titleItemPrefab, "GuardCard.Rule");
        foreach ((UIRuleTitlesItem section, Node picture) in sections.Zip(_insertList))
            picture.SetParent(section.Node);
    }
}
