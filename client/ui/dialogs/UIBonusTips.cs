namespace Tidewarden.Client;

/// <summary>The rules of redeem codes, with pictures after the second and third line of the first title.</summary>
public sealed class UIBonusTips : UIWin
{
    private const string RuleKey = "BonusExchange.UIRule";

    [Bound] private Template _titlePrefab = null!;
    [Bound] private Node[] _insertPrefabs = [];
    [Bound] private Node _contentTrans = null!;
    [Bound] private Button _closeBtn = null!;

    protected override void OnAwake()
    {
        _closeBtn.Clicked += CloseWithoutParam;
        var inserts = new Queue<Node>(_insertPrefabs);
        string[][] contents = UISimpleRuleWin.GetDoubleContsByLggKey(RuleKey, out string[] titles) ?? [];
        for (int i = 0; i < titles.Length; i++)
        {
            var item = _titlePrefab.Instantiate<UIRuleTitlesItem>(_contentTrans);
            item.InitTitle(i + 1, titles[i]);
            for (int line = 0; line < contents[i].Length; line++)
            {
                item.AddContent(contents[i][line]);
                if (i == 0 && line is 1 or 2 && inserts.TryDequeue(out Node? insert)) insert.SetParent(item.Node);
            }
        }
    }
}
