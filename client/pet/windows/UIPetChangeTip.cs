namespace Tidewarden.Client;

/// <summary>Explains, once, how pets are carried and grow.</summary>
public sealed class UIPetChangeTip : UIWin
{
    [Bound] private Template _titlePrefab = null!;

    /// <summary>Pictures, each of which follows a line of the first title.</summary>
    [Bound] private Node[] _insertPrefabs = [];

    [Bound] private Node _contentTrans = null!;
    [Bound] private Button _confirmBtn = null!;

    public void InitContents(string[][] details, string[] titles)
    {
        UIRuleTitlesItem? first = RuleSections.Fill(_contentTrans, _titlePrefab, details, titles).FirstOrDefault();
        for (int i = _insertPrefabs.Length - 1; i >= 0; i--)
        {
            first?.Insert(_insertPrefabs[i], afterLines: i + 1);
            _insertPrefabs[i].SetActive(true);
        }
    }

    protected override void OnAwake()
    {
        _confirmBtn.Clicked += CloseWithoutParam;
        InitContents(UISimpleRuleWin.GetDoubleContsByLggKey("Pet.ChangeTips", out string[] titles) ?? [], titles);
    }
}
