namespace Tidewarden.Client;

/// <summary>The rules of redeem codes, with pictures after the second and third line of the first title.</summary>
public sealed class UIBonusTips : UIWin
{
    private const string RuleKey = "BonusExchange.UIRule";
    private const int FirstLineWithPicture = 2;

    [Bound] private Template _titlePrefab = null!;
    [Bound] private Node[] _insertPrefabs = [];
    [Bound] private Node _contentTrans = null!;
    [Bound] private Button _closeBtn = null!;

    protected override void OnAwake()
    {
        _closeBtn.Clicked += CloseWithoutParam;
        UIRuleTitlesItem? first = RuleSections.Fill(_contentTrans, _titlePrefab, RuleKey).FirstOrDefault();
        for (int i = _insertPrefabs.Length - 1; i >= 0; i--)
            first?.Insert(_insertPrefabs[i], FirstLineWithPicture + i);
    }
}
