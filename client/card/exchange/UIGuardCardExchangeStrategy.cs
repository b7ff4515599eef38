namespace Tidewarden.Client;

/// <summary>How the star exchange works.</summary>
public sealed class UIGuardCardExchangeStrategy : UIWin
{
    [Bound] private Template _titleItemPrefab = null!;

    /// <summary>Taken one after the other.</summary>
    [Bound] private List<Node> _insertPrefab = [];
    [Bound] private Node _contentTrans = null!;
    [Bound] private Text _extraStarText = null!;

    protected override void OnAwake()
    {
        int used = 0;
        CardRules.Fill("GuardCard.ExchangeStrategy", _titleItemPrefab, _contentTrans,
            (_, section) => _insertPrefab.ElementAtOrDefault(used++)?.SetParent(section), picturesFirst: true);
    }

    protected override void OnOpen(object? openParams) => _extraStarText.Value = $"+{GuardCardMgr.Instance.ExtraStarNum}";
}
