namespace Tidewarden.Client;

/// <summary>One line of a flat list of rules.</summary>
public sealed class UIRuleDetailItem : Component
{
    [Bound] private Node _indexGo = null!;
    [Bound] private Text _txtIndex = null!;
    [Bound] private Text _txtDetail = null!;

    public void Init(int index, string detail)
    {
        _indexGo.SetActive(true);
        _txtIndex.Value = $"{index}";
        _txtDetail.Value = detail;
    }

    public void Init(string detail)
    {
        _indexGo.SetActive(false);
        _txtDetail.Value = detail;
    }
}
