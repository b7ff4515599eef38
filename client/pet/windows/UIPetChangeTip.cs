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
        foreach ((int index, string title) in titles.Index())
        {
            var item = _titlePrefab.Instantiate<UIRuleTitlesItem>(_contentTrans);
            item.InitTitle(index + 1, title);
            foreach ((int line, string content) in details[index].Index())
            {
                item.AddContent(content);
                if (index > 0 || _insertPrefabs.ElementAtOrDefault(line) is not { } insert) continue;
                insert.SetParent(item.Node);
                insert.SetActive(true);
            }
        }
    }

    protected override void OnAwake()
    {
        _confirmBtn.Clicked += CloseWithoutParam;
        InitContents(UISimpleRuleWin.GetDoubleContsByLggKey("Pet.ChangeTips", out string[] titles) ?? [], titles);
    }
}
