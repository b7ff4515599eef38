namespace Tidewarden.Client;

/// <summary>How the star exchange works.</summary>
public sealed class UIGuardCardExchangeStrategy : UIWin
{
    [Bound] private Template _titleItemPrefab = null!;

    /// <summary>One for each section.</summary>
    [Bound] private List<Node> _insertPrefab = [];
    [Bound] private Node _contentTrans = null!;
    [Bound] private Text _extraStarText = null!;

    protected override void OnAwake()
    {
        UIRuleTitlesItem[] sections = RuleSections.Fill(_contentTrans, _titleItemPrefab, "GuardCard.ExchangeStrategy");
        foreach ((UIRuleTitlesItem section, Node picture) in sections.Zip(_insertPrefab))
            section.Insert(picture, afterLines: 0);
    }

    protected override void OnOpen(object? openParams) => _extraStarText.Value = $"+{GuardCardMgr.Instance.ExtraStarNum}";
}
